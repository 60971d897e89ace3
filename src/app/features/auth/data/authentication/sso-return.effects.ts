import { inject, Injectable } from '@angular/core';
import { Router } from '@angular/router';
import { AuthenticationActions, AuthenticationApiActions } from '@core/authentication/authentication.actions';
import { injectPageAskedFor, leadsIn } from '@core/authentication/page-asked-for';
import { doOn } from '@core/store/do-on';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { filter, map } from 'rxjs';
import { injectTargetPage } from '../login/target-page';

/** A browser leaves the app for the identity provider, whose token then starts it again past the login page. */
@Injectable()
export class SsoReturnEffects {
  private readonly actions$ = inject(Actions);
  private readonly pageAskedFor = injectPageAskedFor();
  private readonly router = inject(Router);
  private readonly targetPage = injectTargetPage();

  /** The address of the login page is left behind with it. */
  readonly keepTarget$ = createEffect(() =>
    this.actions$.pipe(
      ofType(AuthenticationActions.ssoOpenLogin),
      map(() => this.router.parseUrl(this.router.url).queryParamMap.get('redirect')),
      filter((redirectUrl) => redirectUrl !== null),
      map((redirectUrl) => AuthenticationActions.setRedirectUrl({ redirectUrl })),
    ),
  );

  readonly openTarget$ = doOn([AuthenticationApiActions.exchangeAuthTokenSuccess], () => {
    // The login page leads on by itself. In a native build it has been there throughout.
    const url = leadsIn(this.pageAskedFor()) ? undefined : this.targetPage();
    if (url) void this.router.navigateByUrl(url, { replaceUrl: true });
  });
}
