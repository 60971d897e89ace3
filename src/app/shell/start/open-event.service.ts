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
 * Opens the event that the address names. The router asks for it only after the page on show has agreed to be left. If
 * its user stays there, their event stays open too.
 */
@Service()
export class OpenEventService {
  private readonly injector = inject(Injector);
  private readonly router = inject(Router);
  private readonly store = inject(Store);
  private readonly pendingActions = inject(PendingActions);
  private readonly initialising = this.store.selectSignal(AppCoreSelectors.selectAppInitialising);
  private readonly openApp = this.store.selectSignal(AppCoreSelectors.selectAppName);
  private readonly stalled = this.store.selectSignal(AppCoreSelectors.selectAppStalled);
  private readonly moving = signal(false);

  /** False while one event is left and the next opens, since no page may meet another event's state. */
  readonly showsPages = computed(() => !this.initialising() && !this.moving());

  constructor() {
    this.router.events
      .pipe(
        filter((event) => this.moving() && endsNavigation(event)),
        takeUntilDestroyed(),
      )
      .subscribe(() => this.endMove());
  }

  /** Starts a visit's first event while the code of its page is still on its way, as no page has to be left for it. */
  startWhileCodeLoads(appName: string): void {
    if (!this.router.navigated && !this.isOpen(appName)) this.start(appName).subscribe();
  }

  isOpen(appName: string): boolean {
    return this.openApp() === appName && !this.stalled();
  }

  /** Emits once the event is ready. If it cannot start, the move to the failed page replaces this one. */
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
    const left$ = visibleAppNameOf(this.router) === undefined ? of(undefined) : from(this.removePage());
    return left$.pipe(
      switchMap(() => this.pendingActions.settled$),
      tap(() => {
        runLeaveCallback(this.router.currentNavigation());
        this.store.dispatch(AppCoreActions.initialiseApp({ appName }));
      }),
    );
  }

  /** Removes the page on show first. Some pages save as they close, and what they save belongs to their own event. */
  private removePage(): Promise<void> {
    this.moving.set(true);
    return new Promise((resolve) => afterNextRender({ read: () => resolve() }, { injector: this.injector }));
  }

  private endMove(): void {
    const shownApp = visibleAppNameOf(this.router);
    // The move was given up after the other event had started. Entering the address on show again starts its own event.
    if (shownApp !== undefined && !this.isOpen(shownApp)) {
      void this.router.navigateByUrl(this.router.url, { onSameUrlNavigation: 'reload', replaceUrl: true });
    } else this.moving.set(false);
  }
}
