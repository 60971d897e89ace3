import { inject, Injectable } from '@angular/core';
import { Router } from '@angular/router';
import { isPermanentError, isNetworkOrServerError } from '@core/api/http/http-status';
import { injectAppName } from '@core/app/current-app-name';
import { ContainerService } from '@core/app/environment/container.service';
import { PortalService } from '@core/app/portal/portal.service';
import { AuthenticationActions, AuthenticationApiActions } from '@core/authentication/authentication.actions';
import { AuthenticationSelectors } from '@core/authentication/authentication.selectors';
import { injectRequestedUrl, isPublicOrOutsideEvents } from '@core/authentication/requested-url';
import { DialogService } from '@core/overlays/dialogs/dialog.service';
import { ToastService } from '@core/overlays/notifications/toast.service';
import { NavigationActions } from '@core/routing/navigation.actions';
import { ROOT_ROUTE_PATHS } from '@core/routing/route-paths';
import { RouterSelectors } from '@core/routing/router.selectors';
import { createSideEffect } from '@core/util/store/create-side-effect';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { Store, type ActionCreator } from '@ngrx/store';
import { exhaustMap, filter, map, tap } from 'rxjs';
import { injectTakeRedirectUrl } from './login-redirect';
import { LoginPageActions } from './login.actions';
import { selectLoginPageState } from './login.selectors';

@Injectable()
export class LoginPageEffects {
  private readonly actions$ = inject(Actions);
  private readonly appName = injectAppName();
  private readonly container = inject(ContainerService);
  private readonly dialogs = inject(DialogService);
  private readonly requestedUrl = injectRequestedUrl();
  private readonly portal = inject(PortalService);
  private readonly router = inject(Router);
  private readonly store = inject(Store);
  private readonly takeRedirectUrl = injectTakeRedirectUrl();
  private readonly toast = inject(ToastService);
  private readonly page = this.store.selectSignal(selectLoginPageState);
  private readonly person = this.store.selectSignal(AuthenticationSelectors.selectAuthenticatedPerson);
  private readonly redirect = this.store.selectSignal(RouterSelectors.selectQueryParam('redirect'));

  readonly authenticationComplete$ = createEffect(
    () =>
      this.actions$.pipe(
        ofType(AuthenticationActions.completed),
        tap(() => {
          const url = this.takeRedirectUrl([this.redirect()].flat()[0]);
          // After the login, the browser's Back button must not open the login form.
          const extras = { replaceUrl: true };
          if (url) return void this.router.navigateByUrl(url, extras);

          if (this.person()) this.toast.success('AUTHENTICATION_SUCCESS_TOAST_MESSAGE');
          this.store.dispatch(NavigationActions.goToPage({ urlSegments: [this.appName()], extras }));
        }),
      ),
    { dispatch: false },
  );

  /**
   * Forgets the requested page if the user leaves the login page without logging in, because the next user never
   * requested that page.
   */
  readonly clearRedirectUrl$ = createSideEffect([LoginPageActions.leavePage], () => {
    if (!isPublicOrOutsideEvents(this.requestedUrl())) this.store.dispatch(AuthenticationActions.setRedirectUrl({}));
  });

  readonly requestResetPasswordSuccessPopup$ = createEffect(
    () =>
      this.whilePageIsOpen(AuthenticationApiActions.requestResetPasswordSuccess).pipe(
        exhaustMap(() => this.dialogs.showSuccess({ message: 'REQUEST_RESET_PASSWORD_SUCCESS' })),
      ),
    { dispatch: false },
  );

  readonly requestVerificationEmailSuccessPopup$ = createEffect(
    () =>
      this.whilePageIsOpen(AuthenticationApiActions.requestVerificationEmailSuccess).pipe(
        exhaustMap(() => this.dialogs.showSuccess({ message: 'AUTHENTICATION_REQUEST_VERIFICATION_SUCCESS' })),
      ),
    { dispatch: false },
  );

  readonly submitPasscodeFailurePopup$ = createEffect(
    () =>
      this.whilePageIsOpen(AuthenticationApiActions.submitPasscodeFailure).pipe(
        exhaustMap(({ error }) =>
          this.dialogs.showError(isPermanentError(error) ? { message: 'AUTHENTICATION_SUBMIT_PASSCODE_FAILURE' } : {}),
        ),
      ),
    { dispatch: false },
  );

  // Shows a toast for a 4xx response, unless the error has been shown already. A server error needs no toast, because
  // the login page shows it instead of the form.
  readonly rejectionToast$ = createEffect(
    () =>
      this.actions$.pipe(
        ofType(
          AuthenticationApiActions.checkEmailAddressFailure,
          AuthenticationApiActions.loginFailure,
          AuthenticationApiActions.registerUserFailure,
        ),
        filter(({ error }) => !isNetworkOrServerError(error)),
        tap(({ error }) => this.toast.errorUnlessShown(error)),
      ),
    { dispatch: false },
  );

  readonly backToPortal$ = createSideEffect([LoginPageActions.backToPortal], () => {
    this.container.resetApp();
    this.portal.returnToParentPortal(this.appName());
  });

  readonly backToContainer$ = createEffect(() =>
    this.actions$.pipe(
      ofType(LoginPageActions.backToContainer),
      tap(() => this.container.resetApp()),
      map(() => NavigationActions.goToPage({ urlSegments: [ROOT_ROUTE_PATHS.container] })),
    ),
  );

  private whilePageIsOpen<Trigger extends ActionCreator>(trigger: Trigger) {
    return this.actions$.pipe(
      ofType(trigger),
      filter(() => this.page() !== undefined),
    );
  }
}
