import { inject, Injectable } from '@angular/core';
import { AnalyticsService } from '@core/analytics/analytics.service';
import { AppCoreActions } from '@core/app-core/app-core.actions';
import { AppCoreSelectors } from '@core/app-core/app-core.selectors';
import { injectAppName } from '@core/app-core/current-app-name';
import { AuthInterceptorActions } from '@core/authentication/auth-interceptor.actions';
import { AuthenticationApiService } from '@core/authentication/authentication-api.service';
import { AuthenticationFacadeService } from '@core/authentication/authentication-facade.service';
import { AuthenticationActions, AuthenticationApiActions } from '@core/authentication/authentication.actions';
import type { AuthenticatedPerson } from '@core/authentication/authentication.model';
import { AuthenticationSelectors } from '@core/authentication/authentication.selectors';
import { NavigationHistoryActions } from '@core/navigation-history/navigation-history.actions';
import { ToastService } from '@core/notifications/toast.service';
import { NavigationActions } from '@core/routing/navigation.actions';
import { ROUTE_PATHS } from '@core/routing/route-paths';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { Store } from '@ngrx/store';
import {
  catchError,
  concatMap,
  defer,
  EMPTY,
  exhaustMap,
  filter,
  map,
  mergeMap,
  of,
  switchMap,
  takeUntil,
  tap,
} from 'rxjs';
import { TosDialogService } from '../../ui/tos-dialog.service';
import { answer } from './answer';
import { LOGGED_IN_EVENT } from './authentication.wire';

/** The life of a login: restored or made, completed, kept up to date, ended. */
@Injectable()
export class AuthenticationEffects {
  private readonly actions$ = inject(Actions);
  private readonly analytics = inject(AnalyticsService);
  private readonly api = inject(AuthenticationApiService);
  private readonly terms = inject(TosDialogService);
  private readonly toasts = inject(ToastService);
  private readonly store = inject(Store);

  private readonly appName = injectAppName();
  private readonly appSettings = this.store.selectSignal(AppCoreSelectors.selectAppSettings);
  private readonly user = this.store.selectSignal(AuthenticationSelectors.selectUser);
  private readonly person = this.store.selectSignal(AuthenticationSelectors.selectAuthenticatedPerson);
  private readonly hasAppAccess = this.store.selectSignal(AuthenticationSelectors.selectHasAppAccess);
  private readonly hasDismissedMfa = this.store.selectSignal(AuthenticationSelectors.selectHasDismissedMfa);
  private readonly isPasscodeRequired = this.store.selectSignal(AuthenticationSelectors.selectIsPasscodeRequired);

  private readonly loginChanged$ = inject(AuthenticationFacadeService).loginChanged$;
  private readonly eventLeft$ = this.actions$.pipe(ofType(AppCoreActions.initialiseApp));
  private readonly entered$ = this.actions$.pipe(
    ofType(AuthenticationActions.completed, AppCoreActions.initialiseAppSuccess),
  );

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
    this.actions$.pipe(
      ofType(AuthenticationActions.getAuthenticatedPerson),
      switchMap(() =>
        this.api
          .getAuthenticatedPerson(this.appName())
          .pipe(
            answer(
              (authenticatedPerson) => [
                AuthenticationApiActions.getAuthenticatedPersonSuccess({ authenticatedPerson }),
                AuthenticationActions.completed(),
              ],
              AuthenticationApiActions.getAuthenticatedPersonFailure,
              this.loginChanged$,
            ),
          ),
      ),
    ),
  );

  readonly initialiseAuthenticatedPerson$ = createEffect(() =>
    this.actions$.pipe(
      ofType(AuthenticationActions.initialisePersistedAuthDataSuccess),
      switchMap(({ appName, userAuthInfo }) => {
        if (!userAuthInfo) return of(AuthenticationApiActions.initialiseAuthenticationSuccess({}));
        return this.api.getAuthenticatedPerson(appName).pipe(
          answer(
            (authenticatedPerson) => AuthenticationApiActions.initialiseAuthenticationSuccess({ authenticatedPerson }),
            // The failure removes the stored login, so the second start goes on as a visitor.
            (failure) => [
              AuthenticationApiActions.initialiseAuthenticationFailure(failure),
              AppCoreActions.initialiseApp({ appName }),
            ],
            this.eventLeft$,
          ),
        );
      }),
    ),
  );

  readonly loginGetToken$ = createEffect(() =>
    this.actions$.pipe(
      ofType(AuthenticationActions.login),
      exhaustMap(({ email, password }) =>
        this.api
          .login(this.appName(), email, password)
          .pipe(
            answer(
              (userAuthInfo) =>
                AuthenticationApiActions.loginGetTokenSuccess({ appName: this.appName(), userAuthInfo }),
              AuthenticationApiActions.loginFailure,
              this.eventLeft$,
            ),
          ),
      ),
    ),
  );

  readonly login$ = createEffect(() =>
    this.actions$.pipe(
      ofType(AuthenticationApiActions.loginGetTokenSuccess, AuthenticationApiActions.exchangeAuthTokenSuccess),
      mergeMap(({ userAuthInfo }) => {
        const appSettings = this.appSettings();
        if (!appSettings) return EMPTY;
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
    this.entered$.pipe(
      switchMap(() => {
        const [appSettings, person] = [this.appSettings(), this.person()];
        if (!appSettings || !person) return EMPTY;
        return defer(() => this.terms.checkAndShowDialog(appSettings, person)).pipe(
          takeUntil(this.loginChanged$),
          map((accepted) => (accepted ? AuthenticationActions.tosCompleted() : AuthenticationActions.logout())),
          // A check that fails is no refusal: the user stays, and is asked at the next start.
          catchError(() => EMPTY),
        );
      }),
    ),
  );

  readonly analyticsAuthUpdate$ = createEffect(
    () =>
      this.entered$.pipe(
        tap(() => {
          const [appSettings, user] = [this.appSettings(), this.user()];
          if (appSettings && user)
            this.analytics.emitUserAuthEvent(user.username, appSettings.url_name, LOGGED_IN_EVENT);
        }),
      ),
    { dispatch: false },
  );

  readonly refreshAuthenticatedPerson$ = createEffect(() =>
    this.actions$.pipe(
      ofType(AuthenticationActions.refreshAuthenticatedPerson),
      switchMap(({ appName }) => this.api.getAuthenticatedPerson(appName).pipe(this.refreshedPerson())),
    ),
  );

  // Each login has a queue of its own: changes still waiting must not be made to the next user's record.
  readonly patchAuthenticatedPerson$ = createEffect(() =>
    this.store.select(AuthenticationSelectors.selectLoginSerial).pipe(
      switchMap(() =>
        this.actions$.pipe(
          ofType(AuthenticationActions.patchAuthenticatedPerson),
          concatMap(({ patch }) =>
            this.api
              .patchUserProfile(this.appName(), patch)
              .pipe(
                tap({ error: (error: unknown) => this.toasts.errorUnlessAnnounced(error) }),
                this.refreshedPerson(),
              ),
          ),
        ),
      ),
    ),
  );

  readonly getDownloadToken$ = createEffect(() =>
    this.actions$.pipe(
      ofType(AuthenticationActions.refreshDownloadToken),
      filter(() => !!this.user()),
      exhaustMap(() =>
        this.api
          .getDownloadToken()
          .pipe(
            answer(
              ({ token, expires }) => AuthenticationApiActions.getDownloadTokenSuccess({ token, expires }),
              AuthenticationApiActions.getDownloadTokenFailure,
              this.loginChanged$,
            ),
          ),
      ),
    ),
  );

  readonly redirectToLogin$ = createEffect(() =>
    this.actions$.pipe(
      ofType(AuthenticationActions.logout, AuthInterceptorActions.refreshTokenFailure),
      mergeMap(() => [
        NavigationActions.goToAppPage({ urlSegments: [ROUTE_PATHS.login] }),
        NavigationHistoryActions.forget(),
      ]),
    ),
  );

  readonly sessionExpiredNotification$ = createEffect(
    () =>
      this.actions$.pipe(
        ofType(AuthInterceptorActions.refreshTokenFailure),
        tap(() => this.toasts.notify('AUTHENTICATION_SESSION_EXPIRED')),
      ),
    { dispatch: false },
  );

  private refreshedPerson() {
    return answer<AuthenticatedPerson>(
      (authenticatedPerson) => AuthenticationApiActions.refreshAuthenticatedPersonSuccess({ authenticatedPerson }),
      AuthenticationApiActions.refreshAuthenticatedPersonFailure,
      this.loginChanged$,
    );
  }
}
