import { inject, Injectable } from '@angular/core';
import { Router } from '@angular/router';
import { injectAppName } from '@core/app-core/current-app-name';
import { AuthenticationFacadeService } from '@core/authentication/authentication-facade.service';
import { AuthenticationActions, AuthenticationApiActions } from '@core/authentication/authentication.actions';
import { injectPageAskedFor, isOnWayIn } from '@core/authentication/page-asked-for';
import { ContainerService } from '@core/container/container.service';
import { DialogService } from '@core/dialogs/dialog.service';
import { isRefusal, isServerError } from '@core/http/http-status';
import { ToastService } from '@core/notifications/toast.service';
import { PortalService } from '@core/portal/portal.service';
import { AppRoutingFacadeService } from '@core/routing/app-routing-facade.service';
import { NavigationActions } from '@core/routing/navigation.actions';
import { ROOT_ROUTE_PATHS } from '@core/routing/route-paths';
import { doOn } from '@core/store/do-on';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import type { ActionCreator } from '@ngrx/store';
import { exhaustMap, filter, map, tap, withLatestFrom } from 'rxjs';
import { LoginFacadeService } from './login-facade.service';
import { LoginPageActions } from './login.actions';
import { injectTargetPage } from './target-page';

@Injectable()
export class LoginPageEffects {
  private readonly actions$ = inject(Actions);
  private readonly appName = injectAppName();
  private readonly authentication = inject(AuthenticationFacadeService);
  private readonly container = inject(ContainerService);
  private readonly dialogs = inject(DialogService);
  private readonly login = inject(LoginFacadeService);
  private readonly pageAskedFor = injectPageAskedFor();
  private readonly portal = inject(PortalService);
  private readonly router = inject(Router);
  private readonly routing = inject(AppRoutingFacadeService);
  private readonly targetPage = injectTargetPage();
  private readonly toast = inject(ToastService);

  readonly authenticationComplete$ = createEffect(
    () =>
      this.actions$.pipe(
        ofType(AuthenticationActions.completed),
        withLatestFrom(this.routing.getQueryParam('redirect'), this.authentication.getAuthenticatedPerson()),
        tap(([, named, person]) => {
          const url = this.targetPage([named].flat()[0]);
          // The browser's Back button should not lead someone who is logged in to the login form.
          const extras = { replaceUrl: true };
          if (url) return void this.router.navigateByUrl(url, extras);

          if (person) this.toast.success('AUTHENTICATION_SUCCESS_TOAST_MESSAGE');
          this.login.dispatch(NavigationActions.goToPage({ urlSegments: [this.appName()], extras }));
        }),
      ),
    { dispatch: false },
  );

  /** Whoever goes elsewhere without a login no longer waits for the page, and whoever logs in next never asked for it. */
  readonly forgetTarget$ = doOn([LoginPageActions.leavePage], () => {
    if (!isOnWayIn(this.pageAskedFor())) this.login.dispatch(AuthenticationActions.setRedirectUrl({}));
  });

  readonly requestResetPasswordSuccessPopup$ = createEffect(
    () =>
      this.whileOpen(AuthenticationApiActions.requestResetPasswordSuccess).pipe(
        exhaustMap(() => this.dialogs.showSuccess({ message: 'REQUEST_RESET_PASSWORD_SUCCESS' })),
      ),
    { dispatch: false },
  );

  readonly requestVerificationEmailSuccessPopup$ = createEffect(
    () =>
      this.whileOpen(AuthenticationApiActions.requestVerificationEmailSuccess).pipe(
        exhaustMap(() => this.dialogs.showSuccess({ message: 'AUTHENTICATION_REQUEST_VERIFICATION_SUCCESS' })),
      ),
    { dispatch: false },
  );

  readonly submitPasscodeFailurePopup$ = createEffect(
    () =>
      this.whileOpen(AuthenticationApiActions.submitPasscodeFailure).pipe(
        exhaustMap(([{ error }]) =>
          this.dialogs.showError(isRefusal(error) ? { message: 'AUTHENTICATION_SUBMIT_PASSCODE_FAILURE' } : {}),
        ),
      ),
    { dispatch: false },
  );

  // A server error replaces the form, and most refusals bring a message of their own. This is for the rest.
  readonly refusalToast$ = createEffect(
    () =>
      this.actions$.pipe(
        ofType(
          AuthenticationApiActions.checkEmailAddressFailure,
          AuthenticationApiActions.loginFailure,
          AuthenticationApiActions.registerUserFailure,
        ),
        filter(({ error }) => !isServerError(error)),
        tap(({ error }) => this.toast.errorUnlessAnnounced(error)),
      ),
    { dispatch: false },
  );

  readonly backToPortal$ = doOn([LoginPageActions.backToPortal], () => {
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

  private whileOpen<Trigger extends ActionCreator>(trigger: Trigger) {
    return this.actions$.pipe(
      ofType(trigger),
      withLatestFrom(this.login.getLoginPageState()),
      filter(([, page]) => page !== undefined),
    );
  }
}
