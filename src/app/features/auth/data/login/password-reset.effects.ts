import { inject, Injectable } from '@angular/core';
import { AuthenticationApiActions } from '@core/authentication/authentication.actions';
import { DialogService } from '@core/dialogs/dialog.service';
import { NavigationActions, type NavigationTarget } from '@core/routing/navigation.actions';
import { ROUTE_PATHS } from '@core/routing/route-paths';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { exhaustMap, filter, map, withLatestFrom } from 'rxjs';
import { LoginFacadeService } from './login-facade.service';
import { PasswordResetPageActions } from './login.actions';

const goToLogin = (extras?: NavigationTarget['extras']) =>
  NavigationActions.goToAppPage({ urlSegments: [ROUTE_PATHS.login], extras });

@Injectable()
export class PasswordResetEffects {
  private readonly actions$ = inject(Actions);
  private readonly dialogs = inject(DialogService);
  private readonly login = inject(LoginFacadeService);

  readonly passwordResetCancel$ = createEffect(() =>
    this.actions$.pipe(
      ofType(PasswordResetPageActions.cancelPasswordReset),
      map(() => goToLogin()),
    ),
  );

  readonly passwordResetSuccess$ = createEffect(() =>
    this.actions$.pipe(
      ofType(AuthenticationApiActions.updatePasswordSuccess),
      withLatestFrom(this.login.getPasswordResetPageState()),
      filter(([, page]) => page !== undefined),
      exhaustMap(() => this.dialogs.showSuccess({ message: 'AUTHENTICATION_RESET_PASSWORD_SUCCESS' })),
      // The link has been used up, so the browser's Back button should not lead to it.
      map(() => goToLogin({ replaceUrl: true })),
    ),
  );
}
