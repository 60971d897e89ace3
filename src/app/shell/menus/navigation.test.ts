import { provideRouter } from '@angular/router';
import { AppCoreActions, AppCoreApiActions } from '@core/app/app-core.actions';
import type { AppSettings } from '@core/app/app-settings.model';
import { AuthenticationActions, AuthenticationApiActions } from '@core/authentication/authentication.actions';
import { AblyMessagingService } from '@core/data/realtime/ably-messaging.service';
import { NavigationUiActions } from '@core/navigation/menus/navigation-ui.actions';
import { navigationFeature } from '@core/navigation/menus/navigation.reducer';
import { NavigationSelectors } from '@core/navigation/menus/navigation.selectors';
import { provideEffects } from '@ngrx/effects';
import { provideState } from '@ngrx/store';
import { newLogin } from '@testing/logins';
import { setUpStore } from '@testing/store-test-bed';
import { Subject } from 'rxjs';
import { afterEach, expect, test, vi } from 'vitest';
import { NavigationEffects } from './navigation.effects';

const module = (id: number, order: number, is_visible = true) => ({ id, order, is_visible });

function setUp() {
  const messages = new Subject<void>();
  const bed = setUpStore(provideRouter([]), provideState(navigationFeature), provideEffects(NavigationEffects), {
    provide: AblyMessagingService,
    useValue: { getMessageStream: () => messages },
  });
  const open = (appName: string) => {
    const settings = {
      url_name: appName,
      privacy: 'public',
      languages: [],
      menu_settings: { tab_menu_items: [5, 9, 7, 2] },
    };
    bed.dispatch(AppCoreActions.initialiseApp({ appName }));
    bed.dispatch(AppCoreApiActions.loadAppSettingsSuccess({ appSettings: settings as unknown as AppSettings }));
    bed.dispatch(AppCoreActions.initialiseAppSuccess());
  };
  open('demo');
  bed.dispatch(NavigationUiActions.created());
  return { ...bed, messages, open, menu: () => bed.read(NavigationSelectors.modules).map(({ id }) => id) };
}

afterEach(() => void vi.useRealTimers());

test('the menu and the tabs show the visible modules, each in its own configured order', () => {
  const { respond, menu, read } = setUp();
  respond('/demo/modules/', [module(5, 3), module(2, 1), module(9, 2, false), module(1, 1)]);
  expect(menu()).toEqual([2, 1, 5]);
  expect(read(NavigationSelectors.tabbarModules).map(({ id }) => id)).toEqual([5, 2]);
});

test('frequent changes cause few requests, the last change is fetched, and a failed request keeps the menu', () => {
  vi.useFakeTimers();
  const { respond, respondWithError, requests, menu, messages, toasts } = setUp();
  respond('/modules/', [module(1, 1)]);
  let fetches = 0;
  for (let count = 0; count < 30; count++) {
    messages.next();
    for (let second = 0; second < 4; second++) {
      vi.advanceTimersByTime(1000);
      fetches += requests('/modules/').map((request) => request.flush([module(1, 1)])).length;
    }
  }
  expect(fetches).toBeLessThanOrEqual(13);

  messages.next();
  vi.advanceTimersByTime(10_000);
  respondWithError('/modules/');
  expect(menu()).toEqual([1]);
  expect(toasts()).toEqual([]);
});

test('the menu reloads after a login and after a logout', () => {
  vi.useFakeTimers();
  const { respond, dispatch, menu, requests } = setUp();
  respond('/modules/', [module(1, 1)]);
  vi.advanceTimersByTime(500);
  dispatch(
    AuthenticationApiActions.loginGetTokenSuccess({
      appName: 'demo',
      userAuthInfo: newLogin('t', { has_mfa_device: true }),
    }),
  );
  respond('/modules/', [module(1, 1), module(2, 2)]);
  expect(menu()).toEqual([1, 2]);
  vi.advanceTimersByTime(500);
  dispatch(AuthenticationActions.logout());
  respond('/modules/', [module(1, 1)]);
  expect(menu()).toEqual([1]);
  expect(requests('/modules/')).toEqual([]);
});

test('a late response for one event does not change the menu of the next', () => {
  const { request, respond, open, menu } = setUp();
  const late = request('/demo/modules/');
  open('other');
  expect(late.cancelled).toBe(true);
  respond('/other/modules/', [module(4, 1)]);
  expect(menu()).toEqual([4]);
});
