import { inject, Service } from '@angular/core';
import { START_STORAGE_KEYS } from '@core/device/storage/start-storage-keys';
import { StorageService } from '@core/device/storage/storage.service';

/** Stores the language chosen for each event on this device. */
@Service()
export class I18nTokenService {
  private readonly storage = inject(StorageService);

  getKey(appName: string): string {
    return START_STORAGE_KEYS.language(appName);
  }

  set(appName: string, language: string): void {
    this.storage.setStorageItem(this.getKey(appName), language);
  }

  get(appName: string): string | undefined {
    const language = this.storage.getFromStorage(this.getKey(appName));
    return typeof language === 'string' && /^[a-z]{2,3}([-_]\w+)*$/i.test(language) ? language : undefined;
  }
}
