import { inject, Injectable } from '@angular/core';
import { Router } from '@angular/router';
import { AuthenticationActions, AuthenticationApiActions } from '@core/authentication/authentication.actions';
import { injectPageAskedFor, leadsIn } from '@core/authentication/page-asked-for';
import { doOn } from '@core/store/do-on';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { filter, map } from 'rxjs';
import { injectTargetPage } from '../login/target-page';

/** Opens the page asked for after single sign-on, for which a browser leaves the app and then starts it again. */
@Injectable()
export class SsoReturnEffects {
  private readonly actions$ = inject(Actions);
  private readonly pageAskedFor = injectPageAskedFor();
  private readonly router = inject(Router);
  private readonly targetPage = injectTargetPage();

  /** Notes the page that the address of the login page names, as that address is lost when the app is left. */
  readonly keepTarget$ = createEffect(() =>
    this.actions$.pipe(
      ofType(AuthenticationActions.ssoOpenLogin),
      map(() => this.router.parseUrl(this.router.url).queryParamMap.get('redirect')),
      filter((redirectUrl) => redirectUrl !== null),
      map((redirectUrl) => AuthenticationActions.setRedirectUrl({ redirectUrl })),
    ),
  );

  readonly openTarget$ = doOn([AuthenticationApiActions.exchangeAuthTokenSuccess], () => {
    // The login page leads on by itself. A native build shows it throughout, and only browsers leave it.
    const url = leadsIn(this.pageAskedFor()) ? undefined : this.targetPage();
    if (url) void this.router.navigateByUrl(url, { replaceUrl: true });
  });
}
