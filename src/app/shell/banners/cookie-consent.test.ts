import { AppCoreActions } from '@core/app/app-core.actions';
import { BannerActions } from '@core/app/consent/banner.actions';
import { bannerFeature } from '@core/app/consent/banner.reducer';
import { AuthenticationFacadeService } from '@core/authentication/authentication-facade.service';
import { NativeBridgeService } from '@core/device/native/native-bridge.service';
import { provideEffects } from '@ngrx/effects';
import { provideState } from '@ngrx/store';
import { setUpStore } from '@testing/store-test-bed';
import { BehaviorSubject } from 'rxjs';
import { afterEach, expect, test, vi } from 'vitest';
import { CookieConsentEffects } from './cookie-consent.effects';

async function start(bridge: object = { platform: 'web' }) {
  const loggedIn = new BehaviorSubject(false);
  const bed = setUpStore(
    provideState(bannerFeature),
    provideEffects(CookieConsentEffects),
    { provide: NativeBridgeService, useValue: bridge },
    { provide: AuthenticationFacadeService, useValue: { hasAppAccessAndAuthenticated: () => loggedIn } },
  );
  const cookies = () => bed.read(bannerFeature.selectCookies);
  bed.dispatch(AppCoreActions.initialiseAppSuccess());
  await vi.waitUntil(() => !cookies().initialising);
  return { ...bed, cookies, loggedIn };
}

afterEach(() => {
  localStorage.clear();
  vi.restoreAllMocks();
});

test('consent given before the login is sent after it, and can be sent again after a failure', async () => {
  const { dispatch, request, requests, loggedIn } = await start();
  dispatch(BannerActions.acceptAllCookies());
  expect(requests('set-analytics-prefs')).toEqual([]);

  loggedIn.next(true);
  const sent = request('/demo/me/set-analytics-prefs/');
  expect(sent.request.body).toEqual({ analytics_opt_in: true });
  sent.flush({}, { status: 500, statusText: 'Refused' });

  dispatch(BannerActions.acceptAllCookies());
  expect(requests('set-analytics-prefs')).toHaveLength(1);
});

test('consent is not sent or kept after another event has started', async () => {
  const { dispatch, requests, cookies, loggedIn } = await start();
  dispatch(BannerActions.acceptAllCookies());
  dispatch(AppCoreActions.initialiseApp({ appName: 'other' }));
  loggedIn.next(true);

  expect(requests('set-analytics-prefs')).toEqual([]);
  expect(cookies()).toEqual({ initialising: true });
});

test.each([
  ['authorized', 'denied', true],
  ['denied', 'authorized', false],
  ['notDetermined', 'authorized', true],
  ['notDetermined', 'denied', false],
  ['unreadable', 'authorized', false],
])('on iOS, the status %s and the answer %s allow analytics: %s', async (status, answer, allowed) => {
  vi.spyOn(console, 'warn').mockReturnValue();
  const AppTrackingTransparency = {
    getStatus: () => (status === 'unreadable' ? Promise.reject(new Error()) : Promise.resolve({ status })),
    requestPermission: () => Promise.resolve({ status: answer }),
  };
  const { cookies } = await start({
    platform: 'ios',
    trackingTransparency: Promise.resolve({ AppTrackingTransparency }),
  });
  expect(cookies()).toMatchObject({ cookies_dismissed: true, allow_analytics: allowed, allow_advertising: allowed });
});
