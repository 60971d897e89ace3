import { inject, Injectable } from '@angular/core';
import { AuthenticationApiActions } from '@core/authentication/authentication.actions';
import { DialogService } from '@core/dialogs/dialog.service';
import { NavigationActions } from '@core/routing/navigation.actions';
import { ROUTE_PATHS } from '@core/routing/route-paths';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { exhaustMap, map } from 'rxjs';

// The link has been used up, so the browser's Back button should not lead to it.
const goToLogin = () =>
  NavigationActions.goToAppPage({ urlSegments: [ROUTE_PATHS.login], extras: { replaceUrl: true } });

@Injectable()
export class VerifyEmailEffects {
  private readonly actions$ = inject(Actions);
  private readonly dialogs = inject(DialogService);

  readonly verifyEmailSuccess$ = createEffect(() =>
    this.actions$.pipe(
      ofType(AuthenticationApiActions.verifyEmailAddressSuccess),
      exhaustMap(() => this.dialogs.showSuccess({ message: 'AUTHENTICATION_VERIFY_EMAIL_SUCCESS' })),
      map(goToLogin),
    ),
  );

  readonly verifyEmailFailure$ = createEffect(() =>
    this.actions$.pipe(ofType(AuthenticationApiActions.verifyEmailAddressFailure), map(goToLogin)),
  );
}
