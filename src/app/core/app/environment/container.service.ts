import { inject, Service } from '@angular/core';
import { DeviceService } from '@core/device/native/device.service';
import { START_STORAGE_KEYS } from '@core/device/storage/start-storage-keys';
import { StorageService } from '@core/device/storage/storage.service';
import { environment } from '@environments/environment';

/** Stores which event a container opens. A container is a build for any event: the user enters the event's code. */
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

  /** Whether the name is that of a container. A native build ignores `appName`, and checks its own name. */
  async isContainerApp(appName: string): Promise<boolean> {
    const name = this.device.isNative() ? await this.device.getNativeAppUrl() : appName;
    return name !== '' && ['container', 'app', environment.whiteLabelContainer].includes(name);
  }
}
