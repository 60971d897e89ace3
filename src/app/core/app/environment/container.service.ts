import { inject, Service } from '@angular/core';
import { DeviceService } from '@core/device/native/device.service';
import { START_STORAGE_KEYS } from '@core/device/storage/start-storage-keys';
import { StorageService } from '@core/device/storage/storage.service';
import { environment } from '@environments/environment';

/** A container is a build that belongs to no single event. It opens the one whose code was last entered. */
@Service()
export class ContainerService {
  private readonly device = inject(DeviceService);
  private readonly storage = inject(StorageService);

  getApp(): string | undefined {
    const choice = this.storage.getFromStorage(START_STORAGE_KEYS.container);
    return typeof choice === 'string' ? choice : undefined;
  }

  setApp(appName: string): void {
    this.storage.setStorageItem(START_STORAGE_KEYS.container, appName);
  }

  resetApp(): void {
    this.storage.removeFromStorage(START_STORAGE_KEYS.container);
  }

  isRunningInContainer(appName: string | undefined): boolean {
    return this.getApp() === appName;
  }

  /** A native build answers for itself, whatever name is given. */
  async isContainerApp(appName: string): Promise<boolean> {
    const name = this.device.isNative() ? await this.device.getNativeAppUrl() : appName;
    return name !== '' && ['container', 'app', environment.whiteLabelContainer].includes(name);
  }
}
