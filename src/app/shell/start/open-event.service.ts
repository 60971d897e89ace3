import { afterNextRender, computed, inject, Injector, Service, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import {
  NavigationCancel,
  NavigationCancellationCode,
  NavigationEnd,
  NavigationError,
  NavigationSkipped,
  Router,
  type Event,
} from '@angular/router';
import { AppCoreActions } from '@core/app-core/app-core.actions';
import { AppCoreSelectors } from '@core/app-core/app-core.selectors';
import { BrandingService } from '@core/branding/branding.service';
import { I18nService } from '@core/i18n/i18n.service';
import { changeOnceLeft } from '@core/routing/once-left';
import { shownAppOf } from '@core/routing/stay-or-enter-app';
import { Store } from '@ngrx/store';
import { asapScheduler, defer, filter, from, map, observeOn, of, switchMap, take, tap, type Observable } from 'rxjs';
import { SplashScreenService } from './splash-screen.service';

/** A redirect or a newer navigation carries on at once, so neither ends a move. */
function comesToRest(event: Event): boolean {
  if (event instanceof NavigationCancel) {
    const { Redirect, SupersededByNewNavigation } = NavigationCancellationCode;
    return event.code !== Redirect && event.code !== SupersededByNewNavigation;
  }
  return event instanceof NavigationEnd || event instanceof NavigationError || event instanceof NavigationSkipped;
}

/**
 * Decides which event is open. The router asks only after the page on show has let its user go, so a page that keeps
 * its user stays as it is, and its event with it.
 */
@Service()
export class OpenEventService {
  private readonly branding = inject(BrandingService);
  private readonly i18n = inject(I18nService);
  private readonly injector = inject(Injector);
  private readonly router = inject(Router);
  private readonly splashScreen = inject(SplashScreenService);
  private readonly store = inject(Store);
  private readonly initialising = this.store.selectSignal(AppCoreSelectors.selectAppInitialising);
  private readonly openApp = this.store.selectSignal(AppCoreSelectors.selectAppName);
  private readonly settings = this.store.selectSignal(AppCoreSelectors.selectAppSettings);
  private readonly stalled = this.store.selectSignal(AppCoreSelectors.selectAppStalled);
  private readonly moving = signal(false);

  /** False until the address's event is open and its page due: no page may meet another event's state. */
  readonly showsPages = computed(() => !this.initialising() && !this.moving());

  constructor() {
    this.router.events
      .pipe(
        filter((event) => this.moving() && comesToRest(event)),
        takeUntilDestroyed(),
      )
      .subscribe((event) => this.endMove(event));
  }

  /** On the way in there is no page to ask, so the event's start need not wait for the code of the one to come. */
  startAhead(appName: string): void {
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
      tap(() => {
        this.applyLook();
        // On slow wifi the page's code may still be on its way, and the screen behind the splash is empty.
        this.router.events.pipe(filter(comesToRest), take(1)).subscribe(() => this.splashScreen.hide());
      }),
      map(() => true),
    );
  }

  private start(appName: string): Observable<void> {
    const left$ = shownAppOf(this.router) === undefined ? of(undefined) : from(this.removePage());
    return left$.pipe(
      tap(() => {
        changeOnceLeft(this.router.currentNavigation());
        this.store.dispatch(AppCoreActions.initialiseApp({ appName }));
      }),
    );
  }

  /** Some pages save as they close, and what they save belongs to their own event. */
  private removePage(): Promise<void> {
    this.moving.set(true);
    return new Promise((resolve) => afterNextRender({ read: () => resolve() }, { injector: this.injector }));
  }

  private endMove(event: Event): void {
    const shownApp = shownAppOf(this.router);
    const wasAbandonedHalfWay = !(event instanceof NavigationEnd) && shownApp !== undefined && !this.isOpen(shownApp);
    // The other event has started already; entering the address on show again starts its own.
    if (wasAbandonedHalfWay) {
      void this.router.navigateByUrl(this.router.url, { onSameUrlNavigation: 'reload', replaceUrl: true });
    } else this.moving.set(false);
  }

  /** The pages outside the events have a look and a language of their own. */
  private applyLook(): void {
    const settings = this.settings();
    if (!settings) return;
    this.branding.initialise(settings);
    this.i18n.initialiseAppLanguages(settings);
  }
}
