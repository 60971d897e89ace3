import { inject, Service } from '@angular/core';
import { randomUuid } from '@core/util/text/random-uuid';
import { WindowToken } from '../browser/window.token';
import { START_STORAGE_KEYS } from '../storage/start-storage-keys';
import { StorageService } from '../storage/storage.service';
import { NativeBridgeService } from './native-bridge.service';

/** Detects the kind of device and browser, and for which event a native build was made. Also stores the device's id. */
@Service()
export class DeviceService {
  private readonly window = inject(WindowToken);
  private readonly bridge = inject(NativeBridgeService);
  private readonly storage = inject(StorageService);

  readonly deviceIdKey = START_STORAGE_KEYS.deviceId;

  isMobile(): boolean {
    return /Android|webOS|iPhone|iPad|iPod|BlackBerry|IEMobile|Opera Mini/i.test(this.userAgent);
  }

  isNative(): boolean {
    return this.bridge.isNative;
  }

  /** Whether this is a native iOS build. For a browser on iOS, use `isWebIos`. */
  isIos(): boolean {
    return this.bridge.platform === 'ios';
  }

  isWebIos(): boolean {
    return /iPad|iPhone|iPod/.test(this.userAgent) && !('MSStream' in this.window);
  }

  isSafari(): boolean {
    return this.userAgent.includes('Safari') && !this.userAgent.includes('Chrome');
  }

  /**
   * True for Safari, and for all browsers on an iPhone or iPad. Doesn't look for "Safari" in the user agent, because
   * the word is missing if the app runs from the home screen or inside another app.
   */
  isWebKit(): boolean {
    return /AppleWebKit(?!.*Chrome)/.test(this.userAgent);
  }

  isIosChrome(): boolean {
    return this.isWebIos() && this.userAgent.includes('CriOS');
  }

  isIosSafari(): boolean {
    return this.isWebIos() && this.isSafari() && !this.isIosChrome();
  }

  /** Whether the app was opened from its own icon, and not in a browser tab. */
  isStandalone(): boolean {
    const { navigator } = this.window;
    return (
      this.window.matchMedia('(display-mode: standalone)').matches ||
      ('standalone' in navigator && navigator.standalone === true)
    );
  }

  /**
   * True for native builds, in-app browsers, and apps on a phone's home screen. On a desktop, an installed app may have
   * several windows.
   */
  hasOneWindow(): boolean {
    if (this.isNative() || this.isInAppBrowser()) return true;
    return this.isStandalone() && this.window.matchMedia('(pointer: coarse)').matches;
  }

  /**
   * Whether the browser is part of a chat or mail app. Such a browser may have no second window, and closes together
   * with its app.
   */
  isInAppBrowser(): boolean {
    if (this.isNative() || this.isStandalone()) return false;
    return /; wv\)|AppleWebKit(?!.*(Chrome|Safari))/.test(this.userAgent);
  }

  getWebAppUrl(): string {
    return this.window.location.pathname.split('/')[1] ?? '';
  }

  async getNativeAppUrl(): Promise<string> {
    return (await this.getPackageIdParts())[2]?.toLowerCase() ?? '';
  }

  async getUUID(): Promise<string> {
    if (!this.isNative()) return '';
    const { Device } = await this.bridge.device;
    return (await Device.getId()).identifier;
  }

  async getAppName(): Promise<string> {
    return this.isNative() ? this.getNativeAppUrl() : this.getWebAppUrl();
  }

  async getProvider(): Promise<string> {
    return (await this.getPackageIdParts())[1] || 'pelvaro';
  }

  getDeviceId(): string | undefined {
    const id = this.storage.getFromStorage(this.deviceIdKey);
    // Ignores a damaged id. It is sent as a header and as a database path, so it would make every request fail.
    return typeof id === 'string' && /^[\w-]+$/.test(id) ? id : undefined;
  }

  setDeviceId(): void {
    if (!this.getDeviceId()) this.storage.setStorageItem(this.deviceIdKey, randomUuid());
  }

  private get userAgent(): string {
    return this.window.navigator.userAgent;
  }

  /** A native package id has the form `com.{provider}.{event}`. */
  private async getPackageIdParts(): Promise<string[]> {
    if (!this.isNative()) return [];
    const { App } = await this.bridge.app;
    return (await App.getInfo()).id.split('.');
  }
}
