import { inject, Service } from '@angular/core';
import { randomUuid } from '@core/util/text/random-uuid';
import { WindowToken } from '../browser/window.token';
import { START_STORAGE_KEYS } from '../storage/start-storage-keys';
import { StorageService } from '../storage/storage.service';
import { NativeBridgeService } from './native-bridge.service';

/** What kind of device and browser this is, which event a native build serves, and the device's id. */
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

  /** A native iOS build; a browser on iOS is `isWebIos`. */
  isIos(): boolean {
    return this.bridge.platform === 'ios';
  }

  isWebIos(): boolean {
    return /iPad|iPhone|iPod/.test(this.userAgent) && !('MSStream' in this.window);
  }

  isSafari(): boolean {
    return this.userAgent.includes('Safari') && !this.userAgent.includes('Chrome');
  }

  /** Every browser on an iPhone or iPad has it. From a home screen or within another app, it does not say "Safari". */
  isWebKit(): boolean {
    return /AppleWebKit(?!.*Chrome)/.test(this.userAgent);
  }

  isIosChrome(): boolean {
    return this.isWebIos() && this.userAgent.includes('CriOS');
  }

  isIosSafari(): boolean {
    return this.isWebIos() && this.isSafari() && !this.isIosChrome();
  }

  /** Opened from an icon of its own, and not in a browser's tab. */
  isStandalone(): boolean {
    const { navigator } = this.window;
    return (
      this.window.matchMedia('(display-mode: standalone)').matches ||
      ('standalone' in navigator && navigator.standalone === true)
    );
  }

  /** As on a phone, from the store or the home screen. On a desktop, an installed app may have several. */
  hasOneWindow(): boolean {
    if (this.isNative() || this.isInAppBrowser()) return true;
    return this.isStandalone() && this.window.matchMedia('(pointer: coarse)').matches;
  }

  /** In a browser that is part of a chat or mail app: it may have no second window, and ends with that app. */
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
    // The id travels as a header and as a database path, where a damaged one would fail every request.
    return typeof id === 'string' && /^[\w-]+$/.test(id) ? id : undefined;
  }

  setDeviceId(): void {
    if (!this.getDeviceId()) this.storage.setStorageItem(this.deviceIdKey, randomUuid());
  }

  private get userAgent(): string {
    return this.window.navigator.userAgent;
  }

  /** A native package id reads `com.{provider}.{event}`. */
  private async getPackageIdParts(): Promise<string[]> {
    if (!this.isNative()) return [];
    const { App } = await this.bridge.app;
    return (await App.getInfo()).id.split('.');
  }
}
