import { inject, Injectable } from '@angular/core';
import { AppCoreActions } from '@core/app-core/app-core.actions';
import { injectAppName } from '@core/app-core/current-app-name';
import { BannerActions } from '@core/consent/banner.actions';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { from, map, switchMap, takeUntil } from 'rxjs';
import { completePreferences, CookiePreferencesService } from './cookie-preferences.service';
import { TrackingTransparencyService } from './tracking-transparency.service';

@Injectable()
export class CookieConsentEffects {
  private readonly actions$ = inject(Actions);
  private readonly preferences = inject(CookiePreferencesService);
  private readonly transparency = inject(TrackingTransparencyService);
  private readonly appName = injectAppName();
  /** Consent is given to one event: nothing of it may be read or sent once the next one starts. */
  private readonly eventLeft$ = this.actions$.pipe(ofType(AppCoreActions.initialiseApp));

  readonly fetchCookieConfigurationOnAppInitialise$ = createEffect(() =>
    this.actions$.pipe(
      ofType(AppCoreActions.initialiseAppSuccess),
      map(() => BannerActions.fetchCookiesConfiguration()),
    ),
  );

  readonly fetchCookieConfiguration$ = createEffect(() =>
    this.actions$.pipe(
      ofType(BannerActions.fetchCookiesConfiguration),
      switchMap(() => from(this.transparency.getApprovalStatus()).pipe(takeUntil(this.eventLeft$))),
      map((approval) => {
        const stored = this.preferences.getCookies(this.appName());
        const cookies =
          approval === null
            ? stored
            : { ...stored, cookies_dismissed: true, allow_analytics: approval, allow_advertising: approval };
        return BannerActions.fetchCookiesConfigurationSuccess({ cookies });
      }),
    ),
  );

  readonly sendCookieConfiguration$ = createEffect(() =>
    this.actions$.pipe(
      ofType(
        BannerActions.fetchCookiesConfigurationSuccess,
        BannerActions.acceptAllCookiesSuccess,
        BannerActions.saveSelectedCookiesSuccess,
      ),
      switchMap(({ cookies }) =>
        this.preferences.setCookies(this.appName(), completePreferences(cookies)).pipe(takeUntil(this.eventLeft$)),
      ),
      map(() => BannerActions.sendCookiesConfigurationSuccess()),
    ),
  );

  readonly acceptAllCookies$ = createEffect(() =>
    this.actions$.pipe(
      ofType(BannerActions.acceptAllCookies),
      map(() => BannerActions.acceptAllCookiesSuccess({ cookies: completePreferences({}, true) })),
    ),
  );

  readonly saveSelectedCookies$ = createEffect(() =>
    this.actions$.pipe(
      ofType(BannerActions.saveSelectedCookies),
      map(({ cookies }) => BannerActions.saveSelectedCookiesSuccess({ cookies })),
    ),
  );

  readonly cookiesDismissed$ = createEffect(() =>
    this.actions$.pipe(
      ofType(BannerActions.acceptAllCookiesSuccess, BannerActions.saveSelectedCookiesSuccess),
      map(() => BannerActions.cookiesDismissed()),
    ),
  );
}
