import { inject, Service } from '@angular/core';
import { START_STORAGE_KEYS } from '@core/device/storage/start-storage-keys';
import { StorageService } from '@core/device/storage/storage.service';
import { withLeaveCallback } from '@core/routing/leave-callback';
import { NavigationActions } from '@core/routing/navigation.actions';
import { Store } from '@ngrx/store';
import type { PortalConfig } from './portal.model';

/**
 * Earlier releases stored one record for all events under this key. Remove this constant together with `LEGACY_KEY` in
 * stored-login.service.ts.
 */
const LEGACY_KEY = 'portal-return';

/** Stores the portal from which the user opened an event, and navigates back to the portal. */
@Service()
export class PortalService {
  private readonly storage = inject(StorageService);
  private readonly store = inject(Store);

  setPortalConfigForApp(appName: string, config: PortalConfig): void {
    this.storage.setStorageItem(START_STORAGE_KEYS.portal(appName), config);
  }

  getPortalConfigForApp(appName: string): PortalConfig | undefined {
    return this.read(START_STORAGE_KEYS.portal(appName)) ?? this.moveLegacyConfig();
  }

  /** Returns the portal from which the event was opened, the portal above that, and so on. */
  findPortalsAbove(appName: string): string[] {
    const path = new Set([appName]);
    // The loop also visits the portals that it adds.
    for (const name of path) path.add(this.getPortalConfigForApp(name)?.portal ?? name);
    return [...path].slice(1);
  }

  clearPortalConfigForApp(appName: string): void {
    this.storage.removeFromStorage(START_STORAGE_KEYS.portal(appName));
  }

  returnToParentPortal(appName: string): void {
    const config = this.getPortalConfigForApp(appName);
    if (!config) return;
    const extras = withLeaveCallback(() => this.clearPortalConfigForApp(appName));
    this.store.dispatch(NavigationActions.goToPage({ urlSegments: [config.portal], extras }));
  }

  goToPortalState(appName: string): void {
    this.store.dispatch(NavigationActions.goToPage({ urlSegments: [appName] }));
  }

  private moveLegacyConfig(): PortalConfig | undefined {
    const config = this.read(LEGACY_KEY);
    if (config) {
      this.storage.removeFromStorage(LEGACY_KEY);
      this.setPortalConfigForApp(config.target, config);
    }
    return config;
  }

  private read(key: string): PortalConfig | undefined {
    return this.storage.getFromStorage(key) as PortalConfig | undefined;
  }
}
