import { inject, Service } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { Router, type ActivatedRouteSnapshot } from '@angular/router';
import { SwUpdate } from '@angular/service-worker';
import { injectText } from '@core/app/i18n/text';
import { reloadRequired$ } from '@core/device/scripts/import-script';
import { DialogService } from '@core/overlays/dialogs/dialog.service';
import { notificationsFeature } from '@core/overlays/notifications/notifications.reducer';
import { ToastService } from '@core/overlays/notifications/toast.service';
import { becomesVisible$ } from '@core/util/streams/becomes-visible';
import { elapsedMs } from '@core/util/time/elapsed';
import { Store } from '@ngrx/store';
import { exhaustMap, filter, firstValueFrom, interval, merge, type Subscription } from 'rxjs';
import { AppReloadService } from '../reload/app-reload.service';
import { UnsavedInputService } from '../reload/unsaved-input.service';
import { NO_NEW_VERSION, VERSION_READY } from './pwa.wire';

const CHECK_INTERVAL_MS = 60 * 60 * 1000;
/**
 * When the user returns to the app, it looks for a new version only if the last check that found none is at least this
 * long ago, because each check fetches the list of all files.
 */
const MIN_CHECK_INTERVAL_MS = 10 * 60 * 1000;
/** The timeout is long, because a check includes the download of the new version. */
const CHECK_TIMEOUT_MS = 5 * 60 * 1000;
const ACTIVATION_TIMEOUT_MS = 3000;
const UPDATE_TOAST_TITLE = 'PWA_UPDATE_TOAST_TITLE';

/** Looks for new builds. When the service worker has downloaded one, offers to load it. */
@Service()
export class PwaUpdateService {
  private readonly notificationCards = inject(Store).selectSignal(notificationsFeature.selectAll);
  private readonly dialogs = inject(DialogService);
  private readonly appReload = inject(AppReloadService);
  private readonly router = inject(Router);
  private readonly toast = inject(ToastService);
  private readonly text = injectText();
  private readonly unsavedInput = inject(UnsavedInputService);
  private readonly updates = inject(SwUpdate);
  private subscription?: Subscription;

  constructor() {
    // If the code of a newly opened page no longer exists, the navigation itself reloads the app. If other code is
    // missing, such as that of a dialog, offers the update to the user.
    reloadRequired$
      .pipe(
        filter(() => !this.router.currentNavigation()),
        takeUntilDestroyed(),
      )
      .subscribe(() => this.showAppUpdatePopup());
  }

  listenForUpdates(): void {
    if (!this.updates.isEnabled) return;
    this.stopListeningForUpdates();
    // The time of the last check that found no new version. A check that fails, such as on a phone that has just woken,
    // doesn't count, so that the next return to the app checks again.
    let checkedAt = 0;
    this.subscription = this.updates.versionUpdates.subscribe(({ type }) => {
      if (type === VERSION_READY) this.showAppUpdatePopup();
      if (type === NO_NEW_VERSION) checkedAt = Date.now();
    });

    const return$ = becomesVisible$.pipe(filter(() => elapsedMs(checkedAt) >= MIN_CHECK_INTERVAL_MS));
    // `unrecoverable` emits if the service worker has lost files of this version. Only a new version can fix that.
    const check$ = merge(return$, interval(CHECK_INTERVAL_MS), this.updates.unrecoverable).pipe(
      exhaustMap(() => this.waitForWorker(this.updates.checkForUpdate(), CHECK_TIMEOUT_MS)),
    );
    this.subscription.add(check$.subscribe());
  }

  stopListeningForUpdates(): void {
    this.subscription?.unsubscribe();
  }

  private showAppUpdatePopup(): void {
    if (this.notificationCards().some(({ title }) => title === UPDATE_TOAST_TITLE)) return;
    const text = this.text('PWA_UPDATE_TOAST_ACTION');
    this.toast.notify('PWA_UPDATE_TOAST_MESSAGE', {
      title: UPDATE_TOAST_TITLE,
      duration: 0,
      buttons: [{ text, icon: 'refresh', handler: () => void this.updateApp() }],
    });
  }

  private async updateApp(): Promise<void> {
    if (this.unsavedInput.hasUnsavedInput() && !this.hasDeactivateGuard()) {
      const question = { title: 'USER_PROFILE_UNSAVED_CHANGES_CONFIRM_TITLE', message: 'PWA_UPDATE_UNSAVED_MESSAGE' };
      const isSure = await firstValueFrom(this.dialogs.showConfirm(question), { defaultValue: false });
      if (!isSure) {
        this.showAppUpdatePopup();
        return;
      }
    }
    if (this.updates.isEnabled) await this.waitForWorker(this.updates.activateUpdate(), ACTIVATION_TIMEOUT_MS);
    this.appReload.reload();
  }

  private hasDeactivateGuard(): boolean {
    let route: ActivatedRouteSnapshot | null = this.router.routerState.snapshot.root;
    while (route && !route.routeConfig?.canDeactivate) route = route.firstChild;
    return !!route;
  }

  /**
   * Waits for the service worker's response, but no longer than the timeout. If no worker controls the tab, such as
   * after a forced reload, there is never a response.
   */
  private waitForWorker(response: Promise<boolean>, timeoutMs: number): Promise<unknown> {
    const timeout = new Promise((resolve) => setTimeout(resolve, timeoutMs));
    return Promise.race([response.catch(console.warn), timeout]);
  }
}
