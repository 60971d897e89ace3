import { inject, Injectable } from '@angular/core';
import { Router } from '@angular/router';
import { isTransientError, hasStatus, isPermanentError } from '@core/api/http/http-status';
import { retryIf } from '@core/api/http/retry.interceptors';
import { AppCoreActions } from '@core/app/app-core.actions';
import { AppCoreSelectors } from '@core/app/app-core.selectors';
import { injectAppName } from '@core/app/current-app-name';
import { AuthInterceptorActions } from '@core/authentication/auth-interceptor.actions';
import { AuthenticationApiService } from '@core/authentication/authentication-api.service';
import { AuthenticationActions, AuthenticationApiActions } from '@core/authentication/authentication.actions';
import type { AuthenticatedPerson } from '@core/authentication/authentication.model';
import { AuthenticationSelectors } from '@core/authentication/authentication.selectors';
import { isReopenedPage, lastUsernameStorage } from '@core/authentication/last-user';
import { injectRequestedUrl, isPublicPage, hasPagePath } from '@core/authentication/requested-url';
import { readEach, readLatest } from '@core/data/loading/read-latest';
import { write } from '@core/data/writing/write';
import { NavigationHistoryActions } from '@core/navigation/history/navigation-history.actions';
import { ToastService } from '@core/overlays/notifications/toast.service';
import { NavigationActions } from '@core/routing/navigation.actions';
import { ROUTE_PATHS } from '@core/routing/route-paths';
import { AnalyticsService } from '@core/tracking/analytics/analytics.service';
import { AnalyticsEvent } from '@core/tracking/analytics/analytics.wire';
import { createSideEffect } from '@core/util/store/create-side-effect';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { Store } from '@ngrx/store';
import { EMPTY, filter, map, mergeMap, of, type Observable } from 'rxjs';
import { TosDialogService } from '../../ui/tos-dialog.service';
import { injectLoginActionCreator } from './login-action-creator';

function changesOf<Item extends object>(patch: Partial<Item>, record: Item | undefined): Partial<Item> {
  const differs = ([key, value]: [string, unknown]) => !record || value !== Reflect.get(record, key);
  return Object.fromEntries(Object.entries(patch).filter(differs)) as Partial<Item>;
}

const toRefreshedAction = map((authenticatedPerson: AuthenticatedPerson) =>
  AuthenticationApiActions.refreshAuthenticatedPersonSuccess({ authenticatedPerson }),
);

/** Restores, creates, completes, updates and ends logins. */
@Injectable()
export class AuthenticationEffects {
  private readonly actions$ = inject(Actions);
  private readonly analytics = inject(AnalyticsService);
  private readonly api = inject(AuthenticationApiService);
  private readonly router = inject(Router);
  private readonly terms = inject(TosDialogService);
  private readonly toasts = inject(ToastService);
  private readonly store = inject(Store);

  private readonly appName = injectAppName();
  private readonly createLoginAction = injectLoginActionCreator();
  private readonly requestedUrl = injectRequestedUrl();
  private readonly appSettings = this.store.selectSignal(AppCoreSelectors.selectAppSettings);
  private readonly userAuthInfo = this.store.selectSignal(AuthenticationSelectors.selectUserAuthInfo);
  private readonly user = this.store.selectSignal(AuthenticationSelectors.selectUser);
  private readonly person = this.store.selectSignal(AuthenticationSelectors.selectAuthenticatedPerson);
  private readonly hasAppAccess = this.store.selectSignal(AuthenticationSelectors.selectHasAppAccess);
  private readonly hasDismissedMfa = this.store.selectSignal(AuthenticationSelectors.selectHasDismissedMfa);
  private readonly isPasscodeRequired = this.store.selectSignal(AuthenticationSelectors.selectIsPasscodeRequired);

  readonly checkAuthenticationComplete$ = createEffect(() =>
    this.actions$.pipe(
      ofType(
        AuthenticationApiActions.loginSuccess,
        AuthenticationApiActions.submitPasscodeSuccess,
        AuthenticationApiActions.mfaValidateSuccess,
        AuthenticationApiActions.mfaCalibrateSuccess,
        AuthenticationActions.mfaDismissPrompt,
      ),
      filter(() => this.hasAppAccess()),
      map(() => (this.user() ? AuthenticationActions.getAuthenticatedPerson() : AuthenticationActions.completed())),
    ),
  );

  readonly getAuthenticatedPerson$ = createEffect(() =>
    readLatest({
      on: [AuthenticationActions.getAuthenticatedPerson],
      // Cancelled if another login begins before this one is complete. Otherwise, the new login would get the wrong
      // person.
      until: [AuthenticationApiActions.loginGetTokenSuccess],
      read: (_, appName) =>
        this.api.getAuthenticatedPerson(appName).pipe(
          // Without retries, the user would have to enter the password again.
          retryIf(isTransientError),
          mergeMap((authenticatedPerson) => [
            AuthenticationApiActions.getAuthenticatedPersonSuccess({ authenticatedPerson }),
            AuthenticationActions.completed(),
          ]),
        ),
      // A login that was restored at startup already has its person, and continues with that record.
      failure: (failure) =>
        this.person()
          ? AuthenticationActions.completed()
          : AuthenticationApiActions.getAuthenticatedPersonFailure(failure),
      suppressErrorToast: true,
      // No further retries: the failure has ended the login, so the server would reject another request.
      canTryAgain: false,
    }),
  );

  readonly initialiseAuthenticatedPerson$ = createEffect(() =>
    readLatest({
      on: [AuthenticationActions.initialisePersistedAuthDataSuccess],
      until: [AppCoreActions.abandonStart],
      read: ({ appName, userAuthInfo }) => {
        // A stored login may still await its second factor, for example after single sign-on. It is then incomplete.
        const isComplete = userAuthInfo && !userAuthInfo.meta.mfa_required;
        const person$: Observable<AuthenticatedPerson | undefined> = isComplete
          ? this.api.getAuthenticatedPerson(appName)
          : of(undefined);
        return person$.pipe(
          map((authenticatedPerson) =>
            AuthenticationApiActions.initialiseAuthenticationSuccess({ authenticatedPerson }),
          ),
        );
      },
      // Only a 4xx response ends the stored login.
      failure: ({ error }) =>
        isPermanentError(error)
          ? AuthenticationApiActions.initialiseAuthenticationFailure({ error })
          : AppCoreActions.initialiseAppFailure({ error }),
      suppressErrorToast: true,
      // Startup waits for the outcome, even if the stored login ends because the server rejects it.
      outlivesLogin: true,
    }),
  );

  /** Initialises the app again without the stored login, which the server has rejected and the app has removed. */
  readonly startAsVisitor$ = createEffect(() =>
    this.actions$.pipe(
      ofType(AuthenticationApiActions.initialiseAuthenticationFailure, AuthInterceptorActions.refreshTokenFailure),
      filter(
        ({ type, error }) =>
          type === AuthenticationApiActions.initialiseAuthenticationFailure.type || hasStatus(error, 403),
      ),
      map(() => AppCoreActions.initialiseApp({ appName: this.appName() })),
    ),
  );

  readonly loginGetToken$ = createEffect(() =>
    write({
      on: [AuthenticationActions.login],
      send: ({ email, password }, appName) =>
        this.api
          .login(appName, email, password)
          .pipe(map((userAuthInfo) => this.createLoginAction(appName, userAuthInfo))),
      failure: AuthenticationApiActions.loginFailure,
      suppressErrorToast: true,
    }),
  );

  readonly login$ = createEffect(() =>
    this.actions$.pipe(
      ofType(
        AuthenticationApiActions.loginGetTokenSuccess,
        AuthenticationApiActions.loginOfAnotherSuccess,
        AuthenticationApiActions.exchangeAuthTokenSuccess,
        AuthenticationActions.resumeLogin,
      ),
      mergeMap(() => {
        const userAuthInfo = this.userAuthInfo();
        const appSettings = this.appSettings();
        if (!userAuthInfo || !appSettings) return EMPTY;
        return of(
          AuthenticationApiActions.loginSuccess({
            userAuthInfo,
            appSettings,
            hasDismissedMfa: !!this.hasDismissedMfa(),
            isPasscodeRequired: this.isPasscodeRequired(),
          }),
        );
      }),
    ),
  );

  readonly checkTosAccepted$ = createEffect(() =>
    readLatest({
      on: [AuthenticationActions.completed, AppCoreActions.initialiseAppSuccess],
      read: () => {
        const appSettings = this.appSettings();
        const person = this.person();
        if (!appSettings || !person) return EMPTY;
        return this.terms
          .checkAndShowDialog(appSettings, person)
          .pipe(
            map((accepted) =>
              accepted ? AuthenticationActions.tosCompleted() : AuthenticationActions.logout({ staysInPortal: true }),
            ),
          );
      },
      // A failed check doesn't count as "Decline": the user stays logged in, and the check is retried until the server
      // responds.
      failure: AuthenticationApiActions.checkTosFailure,
      suppressErrorToast: true,
    }),
  );

  readonly analyticsAuthUpdate$ = createSideEffect(
    [AuthenticationActions.completed, AppCoreActions.initialiseAppSuccess],
    () => {
      const appSettings = this.appSettings();
      const user = this.user();
      if (appSettings && user)
        this.analytics.emitUserAuthEvent(user.username, appSettings.url_name, AnalyticsEvent.EnterLoggedInUser);
    },
  );

  readonly refreshAuthenticatedPerson$ = createEffect(() =>
    readLatest({
      on: [AuthenticationActions.refreshAuthenticatedPerson],
      read: ({ appName }) => this.api.getAuthenticatedPerson(appName).pipe(toRefreshedAction),
      failure: AuthenticationApiActions.refreshAuthenticatedPersonFailure,
      suppressErrorToast: true,
    }),
  );

  readonly patchAuthenticatedPerson$ = createEffect(() =>
    write({
      on: [AuthenticationActions.patchAuthenticatedPerson],
      enqueue: 'if changed',
      send: ({ patch }, appName) => {
        // Sends only the changed fields. The others may have been changed in another tab or on another device.
        const changes = changesOf(patch, this.person());
        if (Object.keys(changes).length === 0) return EMPTY;
        return this.api.patchUserProfile(appName, changes).pipe(toRefreshedAction);
      },
      failure: AuthenticationApiActions.refreshAuthenticatedPersonFailure,
    }),
  );

  readonly getDownloadToken$ = createEffect(() =>
    readEach({
      on: [AuthenticationActions.refreshDownloadToken],
      // Parallel downloads share one request for a token.
      key: ({ type }) => type,
      read: () =>
        this.user()
          ? this.api
              .getDownloadToken()
              .pipe(map(({ token, expires }) => AuthenticationApiActions.getDownloadTokenSuccess({ token, expires })))
          : EMPTY,
      failure: AuthenticationApiActions.getDownloadTokenFailure,
      suppressErrorToast: true,
      // No retry, because each download requests a missing token itself.
      canTryAgain: false,
    }),
  );

  readonly redirectToLogin$ = createEffect(() =>
    this.actions$.pipe(
      ofType(AuthenticationActions.logout, AuthInterceptorActions.refreshTokenFailure),
      mergeMap(({ type }) => {
        const openLoginPage = [
          NavigationActions.goToAppPage({ urlSegments: [ROUTE_PATHS.login] }),
          NavigationHistoryActions.forget(),
        ];
        if (type === AuthenticationActions.logout.type) return openLoginPage;

        const page = this.requestedUrl();
        if (isPublicPage(page)) return [];
        const redirectUrl = hasPagePath(page) ? this.router.serializeUrl(page) : undefined;
        // If the page was open before, only the tab's last user returns to it after a login. A link that was just
        // opened may be for another user, so any user who logs in is redirected there.
        const wasOpenBefore = !!this.router.lastSuccessfulNavigation() || isReopenedPage(this.router);
        const askedBy = wasOpenBefore ? lastUsernameStorage(this.appName()).read() : undefined;
        return [AuthenticationActions.setRedirectUrl({ redirectUrl, askedBy }), ...openLoginPage];
      }),
    ),
  );

  readonly sessionExpiredNotification$ = createSideEffect([AuthInterceptorActions.refreshTokenFailure], ({ error }) => {
    if (hasStatus(error, 403)) this.toasts.error('UNAUTHORISED_TOAST_MESSAGE');
    else this.toasts.notify('AUTHENTICATION_SESSION_EXPIRED');
  });
}
