import { inject, Injectable } from '@angular/core';
import { AuthenticationActions, AuthenticationApiActions } from '@core/authentication/authentication.actions';
import { AuthenticationSelectors } from '@core/authentication/authentication.selectors';
import { DialogService } from '@core/overlays/dialogs/dialog.service';
import { NavigationActions } from '@core/routing/navigation.actions';
import { ROUTE_PATHS } from '@core/routing/route-paths';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { Store } from '@ngrx/store';
import { exhaustMap, map } from 'rxjs';

// The e-mailed link works only once, so the browser's Back button must not open the link again.
const goToLogin = () =>
  NavigationActions.goToAppPage({ urlSegments: [ROUTE_PATHS.login], extras: { replaceUrl: true } });

@Injectable()
export class VerifyEmailEffects {
  private readonly actions$ = inject(Actions);
  private readonly dialogs = inject(DialogService);
  private readonly hasAccess = inject(Store).selectSignal(AuthenticationSelectors.selectHasAppAccess);

  readonly verifyEmailSuccess$ = createEffect(() =>
    this.actions$.pipe(
      ofType(AuthenticationApiActions.verifyEmailAddressSuccess),
      exhaustMap(({ isForLogin }) =>
        this.dialogs
          .showSuccess({ message: 'AUTHENTICATION_VERIFY_EMAIL_SUCCESS' })
          // If the verification was the last step of a login, `getAuthenticatedPerson` completes this login.
          .pipe(
            map(() => (isForLogin && this.hasAccess() ? AuthenticationActions.getAuthenticatedPerson() : goToLogin())),
          ),
      ),
    ),
  );

  readonly verifyEmailFailure$ = createEffect(() =>
    this.actions$.pipe(ofType(AuthenticationApiActions.verifyEmailAddressFailure), map(goToLogin)),
  );
}
