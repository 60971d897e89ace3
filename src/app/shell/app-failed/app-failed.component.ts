import { Location } from '@angular/common';
import { Component, inject, input, signal, computed, type OnDestroy, type OnInit } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { NavigationError, Router } from '@angular/router';
import { ReadRetryService } from '@core/api/http/read-retry.service';
import { AppCoreFacadeService } from '@core/app/app-core-facade.service';
import { AppCoreActions } from '@core/app/app-core.actions';
import { AppCoreSelectors } from '@core/app/app-core.selectors';
import { injectAppName } from '@core/app/current-app-name';
import { ContainerService } from '@core/app/environment/container.service';
import { I18nService } from '@core/app/i18n/i18n.service';
import { ToastService } from '@core/overlays/notifications/toast.service';
import { navigationInfoOf } from '@core/routing/navigation-info';
import { ROOT_ROUTE_PATHS } from '@core/routing/route-paths';
import { Actions, ofType } from '@ngrx/effects';
import { Store } from '@ngrx/store';
import { NotificationsComponent } from '@shell/notifications/notifications.component';
import { delay, filter, map, merge, NEVER, of, switchAll, tap } from 'rxjs';
import { requestedUrlFrom } from '../routes/requested-url-state';
import { SplashScreenService } from '../start/splash-screen.service';
import { StartFailureComponent } from '../start/start-failure/start-failure.component';

const RETRY_LOCK_MS = 1000;

@Component({
  selector: 'pv-app-failed',
  imports: [NotificationsComponent, StartFailureComponent],
  templateUrl: './app-failed.component.html',
})
export class AppFailedComponent implements OnDestroy, OnInit {
  readonly appName = input.required<string>();

  private readonly actions$ = inject(Actions);
  private readonly appCore = inject(AppCoreFacadeService);
  private readonly container = inject(ContainerService);
  private readonly readRetry = inject(ReadRetryService);
  private readonly initialising = inject(Store).selectSignal(AppCoreSelectors.selectAppInitialising);
  private readonly location = inject(Location);
  private readonly currentAppName = injectAppName();
  private readonly router = inject(Router);
  private readonly toasts = inject(ToastService);

  protected readonly isRunningInContainer = computed(() => this.container.isRunningInContainer(this.appName()));
  protected readonly retrying = signal(false);
  /**
   * Whether to open the requested page when the app has been initialised for the event. Initially `false` if the page's
   * code can only load after a reload. Becomes `true` on the next attempt to initialise the app.
   */
  private opensRequestedPage = false;

  constructor() {
    // Uses English, because the event's settings, which name its languages, may be missing.
    inject(I18nService).useLanguage('en');
    inject(SplashScreenService).hide();

    const { initialiseApp, initialiseAppFailure, initialiseAppSuccess } = AppCoreActions;
    const failure$ = merge(
      this.actions$.pipe(ofType(initialiseAppFailure)),
      // Emits if the app has been initialised, but the code of the requested page has failed to load again.
      this.router.events.pipe(filter((event) => event instanceof NavigationError)),
    );
    // Retries with exponential backoff. But if the page's code can only load after a reload, waits for `tryAgain$`,
    // which emits, for example, when the device is back online.
    const canRetry = navigationInfoOf(this.router.currentNavigation()) === 'retry may succeed';
    this.opensRequestedPage = canRetry || inject(Store).selectSignal(AppCoreSelectors.selectAppStalled)();
    let failures = 0;
    const nextAttempt$ = ({ error }: { error?: unknown }) => this.readRetry.nextAttempt(error, ++failures);
    merge(
      of(this.opensRequestedPage ? nextAttempt$({}) : this.readRetry.tryAgain$),
      this.actions$.pipe(
        ofType(initialiseApp),
        map(() => NEVER),
      ),
      failure$.pipe(map(nextAttempt$)),
    )
      .pipe(switchAll(), takeUntilDestroyed())
      .subscribe(() => this.start());
    merge(
      failure$.pipe(
        filter(() => this.retrying()),
        tap(() => this.toasts.error('ERROR_APP_FAILED')),
        delay(RETRY_LOCK_MS),
      ),
      this.readRetry.takesLong$.pipe(filter(Boolean)),
    )
      .pipe(takeUntilDestroyed())
      .subscribe(() => this.retrying.set(false));
    this.actions$
      .pipe(
        ofType(initialiseAppSuccess),
        // Ignores the initialisation for another event, which the user may have opened with the browser's Back button.
        filter(() => this.opensRequestedPage && this.currentAppName() === this.appName()),
        takeUntilDestroyed(),
      )
      .subscribe(() => {
        const page = requestedUrlFrom(this.location.getState()) ?? `/${this.appName()}`;
        void this.router.navigateByUrl(page, { replaceUrl: true });
      });
  }

  ngOnDestroy(): void {
    if (this.currentAppName() === this.appName() && this.initialising())
      this.appCore.dispatch(AppCoreActions.abandonStart());
  }

  ngOnInit(): void {
    // Makes the first attempt if this page was opened by its own URL, such as after a reload. In this case, nothing
    // else has tried to initialise the app for the event.
    if (!this.currentAppName()) this.retry();
  }

  protected retry(): void {
    if (this.retrying()) return;
    this.retrying.set(true);
    this.start();
    this.readRetry.tryAgain();
  }

  protected returnToContainer(): void {
    void this.router.navigate(['/', ROOT_ROUTE_PATHS.container]);
  }

  private start(): void {
    this.opensRequestedPage = true;
    if (!this.isPending()) this.appCore.dispatch(AppCoreActions.initialiseApp({ appName: this.appName() }));
  }

  /**
   * Whether the app is still being initialised for the event, or the requested page is still opening. In both cases,
   * failed requests are retried automatically, so there is no need to start again.
   */
  private isPending(): boolean {
    return this.currentAppName() === this.appName() && (this.initialising() || !!this.router.currentNavigation());
  }
}
