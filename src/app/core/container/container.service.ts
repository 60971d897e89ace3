import { inject, Service } from '@angular/core';
import { environment } from '@environments/environment';
import { DeviceService } from '../native/device.service';
import { StorageService } from '../storage/storage.service';

const CHOICE_KEY = 'pv-container-new';

/** A container is a build that belongs to no single event. It opens the one whose code was last entered. */
@Service()
export class ContainerService {
  private readonly device = inject(DeviceService);
  private readonly storage = inject(StorageService);

  getApp(): string | undefined {
    const choice = this.storage.get(CHOICE_KEY);
    return typeof choice === 'string' ? choice : undefined;
  }

  setApp(appName: string): void {
    this.storage.put(CHOICE_KEY, appName);
  }

  resetApp(): void {
    this.storage.clear(CHOICE_KEY);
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
