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

const CHECK_EVERY_MS = 60 * 60 * 1000;
/** Some people glance at the app a hundred times a day, and each check fetches the list of all its files. */
const CHECK_AT_GLANCE_MS = 10 * 60 * 1000;
/** Long, as a check includes the download of the new version. */
const LONGEST_CHECK_MS = 5 * 60 * 1000;
const LONGEST_SWITCH_MS = 3000;
const TITLE = 'PWA_UPDATE_TOAST_TITLE';

/** Looks for new builds, and offers to load one once the service worker has downloaded it. */
@Service()
export class PwaUpdateService {
  private readonly cards = inject(Store).selectSignal(notificationsFeature.selectAll);
  private readonly dialogs = inject(DialogService);
  private readonly appReload = inject(AppReloadService);
  private readonly router = inject(Router);
  private readonly toast = inject(ToastService);
  private readonly text = injectText();
  private readonly unsavedInput = inject(UnsavedInputService);
  private readonly updates = inject(SwUpdate);
  private subscription?: Subscription;

  constructor() {
    // A page whose code has gone opens in a new document by itself. If anything else lacks its code, the user decides
    // when to update.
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
    // A check that fails, as on a phone that has just woken, is made again at the next glance.
    let checkedAt = 0;
    this.subscription = this.updates.versionUpdates.subscribe(({ type }) => {
      if (type === VERSION_READY) this.showAppUpdatePopup();
      if (type === NO_NEW_VERSION) checkedAt = Date.now();
    });

    const glance$ = becomesVisible$.pipe(filter(() => elapsedMs(checkedAt) >= CHECK_AT_GLANCE_MS));
    // `unrecoverable` says that files of this version are lost, for which only a new version helps.
    const check$ = merge(glance$, interval(CHECK_EVERY_MS), this.updates.unrecoverable).pipe(
      exhaustMap(() => this.askWorker(this.updates.checkForUpdate(), LONGEST_CHECK_MS)),
    );
    this.subscription.add(check$.subscribe());
  }

  stopListeningForUpdates(): void {
    this.subscription?.unsubscribe();
  }

  private showAppUpdatePopup(): void {
    if (this.cards().some(({ title }) => title === TITLE)) return;
    const text = this.text('PWA_UPDATE_TOAST_ACTION');
    this.toast.notify('PWA_UPDATE_TOAST_MESSAGE', {
      title: TITLE,
      duration: 0,
      buttons: [{ text, icon: 'refresh', handler: () => void this.updateApp() }],
    });
  }

  private async updateApp(): Promise<void> {
    if (this.unsavedInput.hasUnsavedInput() && !this.willPageAsk()) {
      const question = { title: 'USER_PROFILE_UNSAVED_CHANGES_CONFIRM_TITLE', message: 'PWA_UPDATE_UNSAVED_MESSAGE' };
      const isSure = await firstValueFrom(this.dialogs.showConfirm(question), { defaultValue: false });
      if (!isSure) {
        this.showAppUpdatePopup();
        return;
      }
    }
    if (this.updates.isEnabled) await this.askWorker(this.updates.activateUpdate(), LONGEST_SWITCH_MS);
    this.appReload.reload();
  }

  private willPageAsk(): boolean {
    let route: ActivatedRouteSnapshot | null = this.router.routerState.snapshot.root;
    while (route && !route.routeConfig?.canDeactivate) route = route.firstChild;
    return !!route;
  }

  /** A tab that no worker controls, as after a forced reload, gets no answer. */
  private askWorker(answer: Promise<boolean>, patience: number): Promise<unknown> {
    const silence = new Promise((resolve) => setTimeout(resolve, patience));
    return Promise.race([answer.catch(console.warn), silence]);
  }
}
