import { inject, Service } from '@angular/core';
import { Store } from '@ngrx/store';
import { NavigationActions } from '../routing/navigation.actions';
import { onceLeft } from '../routing/once-left';
import { StorageService } from '../storage/storage.service';
import type { PortalConfig } from './portal.model';

const LEGACY_KEY = 'portal-return';
const keyOf = (appName: string) => `${appName}-portal-config`;

/** Remembers on the device which portal an event was entered from, and leads back there. */
@Service()
export class PortalService {
  private readonly storage = inject(StorageService);
  private readonly store = inject(Store);

  setPortalConfigForApp(appName: string, config: PortalConfig): void {
    this.storage.put(keyOf(appName), config);
  }

  getPortalConfigForApp(appName: string): PortalConfig | undefined {
    return this.read(keyOf(appName)) ?? this.moveLegacyConfig();
  }

  clearPortalConfigForApp(appName: string): void {
    this.storage.clear(keyOf(appName));
  }

  returnToParentPortal(appName: string): void {
    const config = this.getPortalConfigForApp(appName);
    if (!config) return;
    const extras = onceLeft(() => this.clearPortalConfigForApp(appName));
    this.store.dispatch(NavigationActions.goToPage({ urlSegments: [config.portal], extras }));
  }

  goToPortalState(appName: string): void {
    this.store.dispatch(NavigationActions.goToPage({ urlSegments: [appName] }));
  }

  /** Earlier versions kept one record for all events. */
  private moveLegacyConfig(): PortalConfig | undefined {
    const config = this.read(LEGACY_KEY);
    if (config) {
      this.storage.clear(LEGACY_KEY);
      this.setPortalConfigForApp(config.target, config);
    }
    return config;
  }

  private read(key: string): PortalConfig | undefined {
    return this.storage.get(key) as PortalConfig | undefined;
  }
}
