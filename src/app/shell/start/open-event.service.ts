import { afterNextRender, computed, inject, Injector, Service, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { Router } from '@angular/router';
import { PendingActions } from '@core/api/http/pending-actions.service';
import { AppCoreActions } from '@core/app/app-core.actions';
import { AppCoreSelectors } from '@core/app/app-core.selectors';
import { visibleAppNameOf } from '@core/routing/app-name-of';
import { runLeaveCallback } from '@core/routing/leave-callback';
import { Store } from '@ngrx/store';
import { endsNavigation } from '@shell/routes/ends-navigation';
import { asapScheduler, defer, filter, from, map, observeOn, of, switchMap, tap, type Observable } from 'rxjs';

/**
 * Opens the event that the URL names. This happens only after the visible page has allowed the navigation. If the user
 * stays on the page, its event stays open too.
 */
@Service()
export class OpenEventService {
  private readonly injector = inject(Injector);
  private readonly router = inject(Router);
  private readonly store = inject(Store);
  private readonly pendingActions = inject(PendingActions);
  private readonly initialising = this.store.selectSignal(AppCoreSelectors.selectAppInitialising);
  private readonly currentAppName = this.store.selectSignal(AppCoreSelectors.selectAppName);
  private readonly isAppStalled = this.store.selectSignal(AppCoreSelectors.selectAppStalled);
  private readonly isSwitching = signal(false);

  /** `false` while the app opens or switches events, because no page may use another event's state. */
  readonly showsPages = computed(() => !this.initialising() && !this.isSwitching());

  constructor() {
    this.router.events
      .pipe(
        filter((event) => this.isSwitching() && endsNavigation(event)),
        takeUntilDestroyed(),
      )
      .subscribe(() => this.endSwitch());
  }

  /**
   * Initialises the app for the first event of a visit while the page's code is still loading. Later events have to
   * wait until the current page has been removed.
   */
  startWhileCodeLoads(appName: string): void {
    if (!this.router.navigated && !this.isOpen(appName)) this.start(appName).subscribe();
  }

  isOpen(appName: string): boolean {
    return this.currentAppName() === appName && !this.isAppStalled();
  }

  /**
   * Emits when the app has been initialised for the event. If the initialisation fails, the navigation to
   * `AppFailedComponent` replaces the current navigation.
   */
  open(appName: string): Observable<true> {
    return defer(() => (this.isOpen(appName) ? of(undefined) : this.start(appName))).pipe(
      switchMap(() => this.store.select(AppCoreSelectors.selectAppInitialising)),
      filter((initialising) => !initialising),
      // Lets the effects of "Initialise App Success" run before the next guard looks at the store.
      observeOn(asapScheduler),
      map(() => true),
    );
  }

  private start(appName: string): Observable<void> {
    const pageRemoved$ = visibleAppNameOf(this.router) === undefined ? of(undefined) : from(this.removePage());
    return pageRemoved$.pipe(
      switchMap(() => this.pendingActions.settled$),
      tap(() => {
        runLeaveCallback(this.router.currentNavigation());
        this.store.dispatch(AppCoreActions.initialiseApp({ appName }));
      }),
    );
  }

  /**
   * Removes the visible page before the app is initialised for another event. Some pages save data when they are
   * destroyed, and the data belongs to the previous event.
   */
  private removePage(): Promise<void> {
    this.isSwitching.set(true);
    return new Promise((resolve) => afterNextRender({ read: () => resolve() }, { injector: this.injector }));
  }

  private endSwitch(): void {
    const visibleApp = visibleAppNameOf(this.router);
    // If the navigation was cancelled after the app had switched to the other event, reopens the visible URL. This
    // initialises the app for the previous event again.
    if (visibleApp !== undefined && !this.isOpen(visibleApp)) {
      void this.router.navigateByUrl(this.router.url, { onSameUrlNavigation: 'reload', replaceUrl: true });
    } else this.isSwitching.set(false);
  }
}
