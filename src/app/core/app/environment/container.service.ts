import { inject, Service } from '@angular/core';
import { DeviceService } from '@core/device/native/device.service';
import { START_STORAGE_KEYS } from '@core/device/storage/start-storage-keys';
import { StorageService } from '@core/device/storage/storage.service';
import { environment } from '@environments/environment';

/**
 * Stores which event a container opens. A container is a build of the app that isn't tied to one event: the user enters
 * an event's code.
 */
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

  /**
   * Whether `appName` is the name of a container instead of an event. A native build ignores `appName`, and checks
   * whether the build itself is a container.
   */
  async isContainerApp(appName: string): Promise<boolean> {
    const name = this.device.isNative() ? await this.device.getNativeAppUrl() : appName;
    return name !== '' && ['container', 'app', environment.whiteLabelContainer].includes(name);
  }
}
