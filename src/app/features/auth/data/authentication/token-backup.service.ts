import { inject, Service } from '@angular/core';
import { DeviceService } from '@core/device/native/device.service';
import { NativeBridgeService } from '@core/device/native/native-bridge.service';
import { AUTH_STORAGE_KEYS } from '@core/device/storage/auth-storage-keys';
import { fromRecordText } from '@core/device/storage/record-text';
import { StorageService } from '@core/device/storage/storage.service';
import { firstValueFrom, from, timeout } from 'rxjs';

/**
 * A marker in the web view's storage. If the marker is missing, the phone has cleared the storage. If only the login is
 * missing, the login has ended.
 */
const NOT_CLEARED_KEY = 'not-cleared';
/** Limits how long startup waits for `restore`. */
const RESTORE_TIMEOUT_MS = 2000;

/**
 * The storage keys of the login and of the records that it needs. The server rejects a login without its
 * `otpSignature`.
 */
const COPIED_KEYS = [
  AUTH_STORAGE_KEYS.appUserAuthInfo,
  AUTH_STORAGE_KEYS.otpSignature,
  AUTH_STORAGE_KEYS.mfaDismissed,
  AUTH_STORAGE_KEYS.mfaDismissedForever,
  AUTH_STORAGE_KEYS.presence,
];

/** Keeps a copy of a native build's stored login outside the web view, in the phone's key-value store. */
@Service()
export class TokenBackupService {
  private readonly bridge = inject(NativeBridgeService);
  private readonly device = inject(DeviceService);
  private readonly storage = inject(StorageService);
  /** Writes are queued, so that a slow save never overwrites a later logout. */
  private lastWrite = Promise.resolve();

  /**
   * Copies the login as it is stored when the write begins. Removes the copy if the login is missing, unless the phone
   * has cleared the storage while the app was running. Pass `hasEnded` on a logout, which removes the copy in any case.
   */
  save({ hasEnded = false } = {}): void {
    if (!this.isAvailable()) return;
    this.lastWrite = this.lastWrite
      .then(async () => {
        const { Preferences } = await this.bridge.storage;
        const copy = async (key: string) => {
          const record = this.storage.getFromStorage(key);
          if (record) await Preferences.set({ key, value: JSON.stringify(record) });
          else if (hasEnded || this.storage.getFromStorage(NOT_CLEARED_KEY)) await Preferences.remove({ key });
        };
        await Promise.all((await this.getKeys()).map(copy));
      })
      .catch((error: unknown) => console.warn('The native copy of the login could not be written.', error));
  }

  /** Restores the login if the phone has cleared the web view's storage, for example because it ran out of space. */
  async restore(): Promise<void> {
    if (!this.isAvailable() || this.storage.getFromStorage(NOT_CLEARED_KEY)) return;
    try {
      const keys = await this.getKeys();
      const copies = await firstValueFrom(from(Promise.all(keys.map(this.read))).pipe(timeout(RESTORE_TIMEOUT_MS)));
      keys.forEach((key, index) => {
        const record = fromRecordText(copies[index] ?? '');
        if (record && !this.storage.getFromStorage(key)) this.storage.setStorageItem(key, record);
      });
      this.storage.setStorageItem(NOT_CLEARED_KEY, true);
    } catch (error) {
      console.warn('The native copy of the login could not be read.', error);
    }
  }

  private isAvailable(): boolean {
    return this.bridge.isNative && this.bridge.isPluginAvailable('Preferences');
  }

  private async getKeys(): Promise<string[]> {
    const appName = await this.device.getAppName();
    return COPIED_KEYS.map((keyFor) => keyFor(appName));
  }

  private readonly read = async (key: string): Promise<string | null> => {
    const { Preferences } = await this.bridge.storage;
    return (await Preferences.get({ key })).value;
  };
}
