import { inject, Injectable } from '@angular/core';
import { AuthenticationApiActions } from '@core/authentication/authentication.actions';
import { DialogService } from '@core/overlays/dialogs/dialog.service';
import { NavigationActions, type NavigationTarget } from '@core/routing/navigation.actions';
import { ROUTE_PATHS } from '@core/routing/route-paths';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { Store } from '@ngrx/store';
import { exhaustMap, filter, map } from 'rxjs';
import { PasswordResetPageActions } from './login.actions';
import { selectPasswordResetPageState } from './login.selectors';

const goToLogin = (extras?: NavigationTarget['extras']) =>
  NavigationActions.goToAppPage({ urlSegments: [ROUTE_PATHS.login], extras });

@Injectable()
export class PasswordResetEffects {
  private readonly actions$ = inject(Actions);
  private readonly dialogs = inject(DialogService);
  private readonly page = inject(Store).selectSignal(selectPasswordResetPageState);

  readonly passwordResetCancel$ = createEffect(() =>
    this.actions$.pipe(
      ofType(PasswordResetPageActions.cancelPasswordReset),
      map(() => goToLogin()),
    ),
  );

  readonly passwordResetSuccess$ = createEffect(() =>
    this.actions$.pipe(
      ofType(AuthenticationApiActions.updatePasswordSuccess),
      filter(() => this.page() !== undefined),
      exhaustMap(() => this.dialogs.showSuccess({ message: 'AUTHENTICATION_RESET_PASSWORD_SUCCESS' })),
      // The e-mailed link works only once, so the browser's Back button must not open the link again.
      map(() => goToLogin({ replaceUrl: true })),
    ),
  );
}
