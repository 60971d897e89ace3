import { inject, Injectable } from '@angular/core';
import { Router } from '@angular/router';
import { PushNotificationsService } from '@core/alerts/push-notifications.service';
import { ReadRetryService } from '@core/api/http/read-retry.service';
import { AppCoreApiService } from '@core/app/app-core-api.service';
import { AppCoreActions, AppCoreApiActions } from '@core/app/app-core.actions';
import { AppCoreSelectors } from '@core/app/app-core.selectors';
import { injectAppName } from '@core/app/current-app-name';
import { I18nService } from '@core/app/i18n/i18n.service';
import { AuthenticationApiActions } from '@core/authentication/authentication.actions';
import { injectRequestedUrl } from '@core/authentication/requested-url';
import { readLive } from '@core/data/loading/read-live';
import { AblyMessagingService } from '@core/data/realtime/ably-messaging.service';
import { DeviceService } from '@core/device/native/device.service';
import { NavigationSelectors } from '@core/navigation/menus/navigation.selectors';
import { ToastService } from '@core/overlays/notifications/toast.service';
import { FirstRenderService } from '@core/routing/first-render.service';
import { NavigationActions } from '@core/routing/navigation.actions';
import { ROOT_ROUTE_PATHS } from '@core/routing/route-paths';
import { RouterSelectors } from '@core/routing/router.selectors';
import { isDeepEqual } from '@core/util/collections/is-deep-equal';
import { createSideEffect } from '@core/util/store/create-side-effect';
import { stagger } from '@core/util/streams/stagger';
import { environment } from '@environments/environment';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { Store } from '@ngrx/store';
import {
  distinctUntilChanged,
  filter,
  forkJoin,
  fromEvent,
  map,
  merge,
  of,
  retry,
  switchMap,
  take,
  takeUntil,
  tap,
} from 'rxjs';
import { PwaSetupService } from '../pwa/pwa-setup.service';
import { PwaUpdateService } from '../pwa/pwa-update.service';
import { requestedUrlState } from '../routes/requested-url-state';
import { AppConfigService } from './app-config.service';
import { StatusBarService } from './status-bar.service';

/** The app has been initialised for an event when all of these actions have been dispatched, in any order. */
const START_STEPS = [
  AuthenticationApiActions.initialiseAuthenticationSuccess,
  AppCoreApiActions.loadAppSettingsSuccess,
  AppCoreActions.initialiseAppLanguageSuccess,
  AppCoreActions.initialiseStatusBarSuccess,
];

@Injectable()
export class AppCoreEffects {
  private readonly actions$ = inject(Actions);
  private readonly api = inject(AppCoreApiService);
  private readonly appName = injectAppName();
  private readonly requestedUrl = injectRequestedUrl();
  private readonly config = inject(AppConfigService);
  private readonly device = inject(DeviceService);
  private readonly readRetry = inject(ReadRetryService);
  private readonly firstRender = inject(FirstRenderService);
  private readonly homeId = inject(Store).selectSignal(NavigationSelectors.homeId);
  private readonly i18n = inject(I18nService);
  private readonly messaging = inject(AblyMessagingService);
  private readonly pushNotifications = inject(PushNotificationsService);
  private readonly pwaSetup = inject(PwaSetupService);
  private readonly pwaUpdate = inject(PwaUpdateService);
  private readonly router = inject(Router);
  private readonly settings = inject(Store).selectSignal(AppCoreSelectors.selectAppSettings);
  private readonly visibleModuleId = inject(Store).selectSignal(RouterSelectors.selectCurrentModuleId);
  private readonly statusBar = inject(StatusBarService);
  private readonly toast = inject(ToastService);

  private readonly started$ = this.actions$.pipe(ofType(AppCoreActions.initialiseApp));
  private readonly settingsLoaded$ = this.actions$.pipe(ofType(AppCoreApiActions.loadAppSettingsSuccess));
  /** Excludes failed refetches of an open event's settings, because the event keeps its previous settings. */
  private readonly settingsFailed$ = this.actions$.pipe(
    ofType(AppCoreApiActions.loadAppSettingsFailure),
    filter(() => !this.settings()),
  );

  // Declared before the other effects, to subscribe before any of the `START_STEPS` is dispatched.
  readonly initialiseApp$ = createEffect(() =>
    this.started$.pipe(
      switchMap(() =>
        merge(
          forkJoin(START_STEPS.map((step) => this.actions$.pipe(ofType(step), take(1)))).pipe(
            map(() => AppCoreActions.initialiseAppSuccess()),
          ),
          // After this failure, the request for the settings is still retried. The event opens once they are loaded.
          this.settingsFailed$.pipe(map(({ error }) => AppCoreActions.initialiseAppFailure({ error }))),
        ),
      ),
    ),
  );

  readonly setWebManifest$ = createEffect(
    () =>
      this.started$.pipe(
        map(({ appName }) => appName),
        distinctUntilChanged(),
        filter(() => environment.PWA_ENABLED),
        switchMap((appName) =>
          this.firstRender.settled$.pipe(
            switchMap(() => this.pwaSetup.fetchRemoteManifest(appName)),
            tap(() => {
              this.pwaSetup.setWebManifest(appName);
              this.pwaUpdate.listenForUpdates();
            }),
            retry({
              delay: (error, failures) => {
                this.pwaSetup.removeExistingManifest();
                this.pwaUpdate.stopListeningForUpdates();
                return this.readRetry.nextAttempt(error, failures);
              },
            }),
          ),
        ),
      ),
    { dispatch: false },
  );

  readonly initialiseLanguages$ = createEffect(() =>
    this.settingsLoaded$.pipe(
      switchMap(({ appSettings }) => this.i18n.initialiseAppLanguages(appSettings).pipe(takeUntil(this.started$))),
      map(() => AppCoreActions.initialiseAppLanguageSuccess()),
    ),
  );

  readonly initialisePushNotifications$ = createEffect(() =>
    this.settingsLoaded$.pipe(
      switchMap(({ appSettings }) => this.pushNotifications.initialise(appSettings).pipe(takeUntil(this.started$))),
      map((osUserId) => AppCoreActions.initialisePushNotificationsSuccess({ osUserId })),
    ),
  );

  readonly initialiseStatusBar$ = createEffect(() =>
    this.started$.pipe(
      tap(() => this.statusBar.initialise()),
      map(() => AppCoreActions.initialiseStatusBarSuccess()),
    ),
  );

  readonly loadAppSettings$ = createEffect(() =>
    readLive({
      on: [AppCoreActions.initialiseApp],
      until: [AppCoreActions.abandonStart],
      changes: () => this.messaging.getMessageStream(['app', 'apptheme']).pipe(stagger()),
      read: ({ appName }) =>
        (this.isOnFailedPage() ? this.config.reloadAppConfig(appName) : of(undefined)).pipe(
          switchMap(() => this.readSettings(appName)),
        ),
      // Ignores unchanged settings, because applying them again would disturb the page. But after a realtime message
      // about a change, applies them anyway, because the live stream page then reloads its stream.
      reload: ({ appName }, _, changes) =>
        this.readSettings(appName).pipe(
          filter(({ appSettings }) => changes.length > 0 || !isDeepEqual(appSettings, this.settings())),
        ),
      failure: AppCoreApiActions.loadAppSettingsFailure,
      suppressErrorToast: true,
      outlivesLogin: true,
      isReadAtStart: true,
      seenIn: () => 'layout',
    }),
  );

  /** Only dispatches an action. `AppPageComponent` applies and removes the event's branding. */
  readonly loadBranding$ = createEffect(() =>
    this.settingsLoaded$.pipe(map(() => AppCoreActions.initialiseBranding())),
  );

  readonly setDeviceId$ = createSideEffect([AppCoreActions.initialiseApp], () => this.device.setDeviceId());

  readonly navigateToHomepage$ = createEffect(() =>
    this.started$.pipe(
      switchMap(() =>
        merge(
          this.actions$.pipe(ofType(AppCoreActions.navigateHome)),
          fromEvent(document, 'click', { capture: true }).pipe(map(() => undefined)),
        ).pipe(
          // Ignores an automatic navigation to the home page right after another one, because the server may be
          // rejecting the home page. A click in between resets this, because the user may have opened another page.
          distinctUntilChanged((last, next) => !!last && !!next && !last.byTap && !next.byTap),
          filter(Boolean),
        ),
      ),
      filter(() => !!this.settings()),
      tap(({ byTap }) => byTap && this.isVisibleModule(this.homeId()) && this.readRetry.tryAgain('page')),
      map(() => this.homeId()),
      // Does nothing if the home module is visible. At an unknown URL below the home module, no module counts as
      // visible, so "Home" works there.
      filter((homeId) => !this.isVisibleModule(homeId)),
      map((homeId) =>
        homeId === undefined
          ? // At the event's own URL, the layout waits for the menu, and shows a message if the menu is empty.
            NavigationActions.goToAppPage({ urlSegments: [] })
          : NavigationActions.goToAppModule({ urlSegments: [homeId], extras: { info: 'to home' } }),
      ),
    ),
  );

  readonly navigateToFailedToLoad$ = createEffect(() =>
    this.actions$.pipe(
      ofType(AppCoreActions.initialiseAppFailure),
      tap(() => {
        // Shows no toast if `AppFailedComponent` is already open. This page reports a failure itself, but only after a
        // retry by the user, not after an automatic one.
        if (!this.isOnFailedPage()) this.toast.error('ERROR_APP_FAILED');
      }),
      map(() =>
        NavigationActions.goToPage({
          urlSegments: [ROOT_ROUTE_PATHS.failedToLoad, this.appName()],
          extras: { state: requestedUrlState(this.router.serializeUrl(this.requestedUrl())) },
        }),
      ),
    ),
  );

  private isVisibleModule(homeId: number | undefined): boolean {
    return homeId !== undefined && homeId === this.visibleModuleId();
  }

  private isOnFailedPage(): boolean {
    return this.router.url.startsWith(`/${ROOT_ROUTE_PATHS.failedToLoad}/`);
  }

  private readSettings(appName: string) {
    return this.api
      .getAppSettings(appName)
      .pipe(map((appSettings) => AppCoreApiActions.loadAppSettingsSuccess({ appSettings })));
  }
}
