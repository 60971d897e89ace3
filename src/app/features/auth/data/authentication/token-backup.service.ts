import { inject, Service } from '@angular/core';
import { DeviceService } from '@core/native/device.service';
import { NativeBridgeService } from '@core/native/native-bridge.service';
import { AUTH_STORAGE_KEYS } from '@core/storage/auth-storage-keys';
import { fromRecordText } from '@core/storage/record-text';
import { StorageService } from '@core/storage/storage.service';
import { firstValueFrom, from, timeout } from 'rxjs';

/** Goes with all else when the system clears the web view's storage. Until then, a missing login has ended. */
const NOT_CLEARED_KEY = 'not-cleared';
/** The event waits to open. */
const PATIENCE_MS = 2000;

/** Keeps a copy of a native build's stored login in the system's key-value store. */
@Service()
export class TokenBackupService {
  private readonly bridge = inject(NativeBridgeService);
  private readonly device = inject(DeviceService);
  private readonly storage = inject(StorageService);
  /** Writes take turns, so that a save cannot land after the logout that followed it. */
  private lastWrite = Promise.resolve();

  /** Copies the login as it is stored by then. */
  save(): Promise<void> {
    if (!this.isAvailable()) return this.lastWrite;
    this.lastWrite = this.lastWrite
      .then(async () => {
        const { Preferences } = await this.bridge.storage;
        const key = await this.getKey();
        const record = this.storage.getFromStorage(key);
        await (record ? Preferences.set({ key, value: JSON.stringify(record) }) : Preferences.remove({ key }));
      })
      .catch((error: unknown) => console.warn('The native copy of the login could not be written.', error));
    return this.lastWrite;
  }

  /** After the logout of an event that this build's own has opened, there may still be a login to copy. */
  clear(): Promise<void> {
    return this.save();
  }

  /** Brings the login back if the system has cleared the web view's storage, as phones do when they run out of space. */
  async restore(): Promise<void> {
    if (!this.isAvailable() || this.storage.getFromStorage(NOT_CLEARED_KEY)) return;
    try {
      const key = await this.getKey();
      const copy = await firstValueFrom(from(this.read(key)).pipe(timeout(PATIENCE_MS)));
      const login = copy && fromRecordText(copy);
      if (login && !this.storage.getFromStorage(key)) this.storage.setStorageItem(key, login);
      this.storage.setStorageItem(NOT_CLEARED_KEY, true);
    } catch (error) {
      console.warn('The native copy of the login could not be read.', error);
    }
  }

  private isAvailable(): boolean {
    return this.bridge.isNative && this.bridge.isPluginAvailable('Preferences');
  }

  private async getKey(): Promise<string> {
    return AUTH_STORAGE_KEYS.appUserAuthInfo(await this.device.getAppName());
  }

  private async read(key: string): Promise<string | null> {
    const { Preferences } = await this.bridge.storage;
    return (await Preferences.get({ key })).value;
  }
}
