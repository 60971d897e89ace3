import { inject, Service } from '@angular/core';
import type { CapacitorGlobal } from '@capacitor/core';
import { WindowToken } from '../browser/window.token';

/**
 * Loads the native plugins, each on first use: `const { Share } = await bridge.share`. Each promise resolves to the
 * plugin's module instead of the plugin. A plugin is a proxy that responds to any method name, even `then`, so a
 * promise would treat it as another promise.
 */
@Service()
export class NativeBridgeService {
  /** The native shell sets this global before the app's scripts run. It doesn't exist in browsers. */
  private readonly bridge = (inject(WindowToken) as { Capacitor?: CapacitorGlobal }).Capacitor;

  /** "ios", "android" or "web". */
  get platform(): string {
    return this.bridge?.getPlatform() ?? 'web';
  }

  get isNative(): boolean {
    return this.platform !== 'web';
  }

  isPluginAvailable(name: string): boolean {
    return this.bridge?.isPluginAvailable(name) ?? false;
  }

  get app() {
    return import('@capacitor/app');
  }

  get badge() {
    return import('@capawesome/capacitor-badge');
  }

  get barcodeScanner() {
    return import('@capacitor/barcode-scanner');
  }

  get browser() {
    return import('@capacitor/inappbrowser');
  }

  get camera() {
    return import('@capacitor/camera');
  }

  get device() {
    return import('@capacitor/device');
  }

  get filePicker() {
    return import('@capawesome/capacitor-file-picker');
  }

  get fileSystem() {
    return import('@capacitor/filesystem');
  }

  get push() {
    return import('@onesignal/capacitor-plugin');
  }

  get share() {
    return import('@capacitor/share');
  }

  get splashScreen() {
    return import('@capacitor/splash-screen');
  }

  get statusBar() {
    return import('@capacitor/status-bar');
  }

  get storage() {
    return import('@capacitor/preferences');
  }

  get trackingTransparency() {
    return import('capacitor-plugin-app-tracking-transparency');
  }
}
