import { inject, Injectable } from '@angular/core';
import { AppCoreActions } from '@core/app/app-core.actions';
import { BannerActions } from '@core/app/consent/banner.actions';
import { injectAppName } from '@core/app/current-app-name';
import { AuthenticationFacadeService } from '@core/authentication/authentication-facade.service';
import { write } from '@core/data/writing/write';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { CookieConsentApiService } from '@shell/banners/cookie-consent-api.service';
import { combineLatest, filter, map, switchMap, takeUntil, tap } from 'rxjs';
import { completePreferences, CookiePreferencesService } from './cookie-preferences.service';
import { TrackingTransparencyService } from './tracking-transparency.service';

@Injectable()
export class CookieConsentEffects {
  private readonly actions$ = inject(Actions);
  private readonly api = inject(CookieConsentApiService);
  private readonly authentication = inject(AuthenticationFacadeService);
  private readonly preferences = inject(CookiePreferencesService);
  private readonly trackingTransparency = inject(TrackingTransparencyService);
  private readonly appName = injectAppName();
  /**
   * Emits when the user opens an event, to cancel pending work on the previous event's consent. Consent applies only to
   * a single event.
   */
  private readonly eventChange$ = this.actions$.pipe(ofType(AppCoreActions.initialiseApp));

  readonly fetchCookieConfigurationOnAppInitialise$ = createEffect(() =>
    this.actions$.pipe(
      ofType(AppCoreActions.initialiseAppSuccess),
      map(() => BannerActions.fetchCookiesConfiguration()),
    ),
  );

  readonly fetchCookieConfiguration$ = createEffect(() =>
    this.actions$.pipe(
      ofType(BannerActions.fetchCookiesConfiguration),
      switchMap(() =>
        combineLatest([
          this.trackingTransparency.getApprovalStatus(),
          this.preferences.getCookies(this.appName()),
        ]).pipe(takeUntil(this.eventChange$)),
      ),
      map(([approval, stored]) => {
        const cookies =
          approval === null
            ? stored
            : { ...stored, cookies_dismissed: true, allow_analytics: approval, allow_advertising: approval };
        return BannerActions.fetchCookiesConfigurationSuccess({ cookies });
      }),
    ),
  );

  /** Stores the user's choice on the device immediately, and sends it to the server once the user is logged in. */
  readonly keepCookieConfiguration$ = createEffect(() =>
    this.actions$.pipe(
      ofType(
        BannerActions.fetchCookiesConfigurationSuccess,
        BannerActions.acceptAllCookiesSuccess,
        BannerActions.saveSelectedCookiesSuccess,
      ),
      map(({ cookies }) => completePreferences(cookies)),
      tap((cookies) => this.preferences.setCookies(this.appName(), cookies)),
      switchMap(({ allow_analytics: allowAnalytics }) =>
        this.authentication.hasAppAccessAndAuthenticated().pipe(
          filter(Boolean),
          map(() => BannerActions.sendCookiesConfiguration({ allowAnalytics })),
          takeUntil(this.eventChange$),
        ),
      ),
    ),
  );

  // Failures aren't shown, because the choice stored on the device already decides what is tracked. The app sends the
  // choice again the next time the event is opened.
  readonly sendCookieConfiguration$ = createEffect(() =>
    write({
      on: [BannerActions.sendCookiesConfiguration],
      enqueue: 'if changed',
      send: ({ allowAnalytics }, appName) =>
        this.api
          .setCookieConsent(appName, allowAnalytics)
          .pipe(map(() => BannerActions.sendCookiesConfigurationSuccess())),
      suppressErrorToast: true,
    }),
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
