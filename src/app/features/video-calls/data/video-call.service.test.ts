import { TestBed } from '@angular/core/testing';
import { AuthenticationActions } from '@core/authentication/authentication.actions';
import { WindowToken } from '@core/device/browser/window.token';
import { setUpStore } from '@testing/store-test-bed';
import { expect, test, vi } from 'vitest';
import { VideoCallService } from './video-call.service';

const CALL = 'https://meet.example/42';

function setUp(platform: string, userAgent = '') {
  const tab = { location: { href: 'about:blank' }, opener: {}, close: vi.fn() };
  const app = {
    ...{ innerWidth: 1280, innerHeight: 800, screenLeft: 100, screenTop: 50 },
    location: { href: 'app' },
    navigator: { userAgent },
    matchMedia: () => ({ matches: false }),
    open: vi.fn(() => tab),
    Capacitor: { getPlatform: () => platform },
    document: { createElement: () => ({}), body: { append: () => undefined } },
  };
  tab.opener = app;
  const { dispatch } = setUpStore({ provide: WindowToken, useValue: app });
  const calls = TestBed.inject(VideoCallService);
  calls.openNewWindow();
  return { app, tab, calls, logOut: () => dispatch(AuthenticationActions.logout()) };
}

test("opens the call in its own window, which can't access the app", () => {
  const { app, tab, calls } = setUp('web');
  calls.setUrl(CALL);
  expect(app.open).toHaveBeenCalledWith('about:blank', '_system', 'width=600,height=700,top=200,left=780');
  expect(tab).toMatchObject({ location: { href: CALL }, opener: null });
});

test('logging out closes a window that is still blank, but not a call', () => {
  const { tab, calls, logOut } = setUp('web');
  logOut();
  expect(tab.close).toHaveBeenCalledOnce();

  calls.openNewWindow();
  calls.setUrl(CALL);
  logOut();
  expect(tab.close).toHaveBeenCalledOnce();
});

test.each([
  ['android', ''],
  ['ios', ''],
  ['web', 'Android 16; wv) AppleWebKit Chrome Safari'],
  ['web', 'iPad; AppleWebKit Mobile'],
])("on %s %s, opens the call in the app's own window", (platform, userAgent) => {
  const { app, calls } = setUp(platform, userAgent);
  // There is no call window to close if the call fails. `true` means that the app must show the error itself.
  expect(calls.closeWindow()).toBe(true);
  calls.setUrl(CALL);
  expect(app.open).not.toHaveBeenCalled();
  expect(app.location.href).toBe(CALL);
});

test.each(['javascript:alert(1)', 'data:text/html,hi', ''])(
  'closes the blank window for the invalid link "%s"',
  (link) => {
    const { tab, calls } = setUp('web');
    calls.setUrl(link);
    expect(tab.location.href).toBe('about:blank');
    expect(tab.close).toHaveBeenCalled();
  },
);
