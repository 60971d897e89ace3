import { inject, Service } from '@angular/core';
import { DeviceService } from '@core/native/device.service';
import { NativeBridgeService } from '@core/native/native-bridge.service';
import { AUTH_STORAGE_KEYS } from '@core/storage/auth-storage-keys';
import { StorageService } from '@core/storage/storage.service';

/** Keeps a copy of a native build's stored login in the system's key-value store. */
@Service()
export class TokenBackupService {
  private readonly bridge = inject(NativeBridgeService);
  private readonly device = inject(DeviceService);
  private readonly storage = inject(StorageService);
  /** Writes take turns, so that a save cannot land after the logout that followed it. */
  private lastWrite = Promise.resolve();

  save(): Promise<void> {
    return this.write((key) => this.storage.getFromStorage(key));
  }

  clear(): Promise<void> {
    return this.write(() => undefined);
  }

  private write(recordFor: (key: string) => unknown): Promise<void> {
    if (!this.bridge.isNative || !this.bridge.isPluginAvailable('Preferences')) return this.lastWrite;
    this.lastWrite = this.lastWrite
      .then(async () => {
        const { Preferences } = await this.bridge.storage;
        const key = AUTH_STORAGE_KEYS.appUserAuthInfo(await this.device.getAppName());
        const record = recordFor(key);
        await (record ? Preferences.set({ key, value: JSON.stringify(record) }) : Preferences.remove({ key }));
      })
      .catch((error: unknown) => console.warn('The native copy of the login could not be written.', error));
    return this.lastWrite;
  }
}
