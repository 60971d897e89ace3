import { HttpErrorResponse, provideHttpClient } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { AppCoreActions, AppCoreApiActions } from '@core/app/app-core.actions';
import { appCoreFeature } from '@core/app/app-core.reducer';
import type { AppSettings } from '@core/app/app-settings.model';
import { provideI18n } from '@core/app/i18n/i18n.providers';
import { AuthInterceptorActions } from '@core/authentication/auth-interceptor.actions';
import { AuthenticationActions, AuthenticationApiActions } from '@core/authentication/authentication.actions';
import { authenticationFeature } from '@core/authentication/authentication.reducer';
import { AuthenticationSelectors } from '@core/authentication/authentication.selectors';
import { RealtimeApiActions } from '@core/data/realtime/realtime.actions';
import { NativeBridgeService } from '@core/device/native/native-bridge.service';
import { ToastService } from '@core/overlays/notifications/toast.service';
import { AnalyticsService } from '@core/tracking/analytics/analytics.service';
import { environment } from '@environments/environment';
import { provideEffects } from '@ngrx/effects';
import { provideState, provideStore, Store } from '@ngrx/store';
import { newLogin } from '@testing/logins';
import { of, throwError, type Observable } from 'rxjs';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { TosDialogService } from '../../ui/tos-dialog.service';
import { AccountRequestsEffects } from './account-requests.effects';
import { provideAuthentication } from './authentication.providers';
import { MfaEffects } from './mfa.effects';

const MAYA = { id: 7, first_name: 'Maya' };
const FAILED = { status: 500, statusText: 'Failed' };

const writeStorage = (key: string, value: object) => localStorage.setItem(key, JSON.stringify(value));
const readStorage = (key: string): unknown => JSON.parse(localStorage.getItem(key) ?? 'null');
const storedLogin = (token: string) => ({ ...newLogin(token), opened_by: ['demo'], api_url: environment.API_URL });

function setUp(settings: Partial<AppSettings> = {}, bridge: object = {}) {
  const checkTerms = vi.fn((): Observable<boolean> => of(true));
  const toast = vi.fn();
  TestBed.configureTestingModule({
    providers: [
      provideHttpClient(),
      provideHttpClientTesting(),
      provideStore(),
      provideState(appCoreFeature),
      provideAuthentication(),
      provideI18n(),
      provideEffects(AccountRequestsEffects, MfaEffects),
      { provide: AnalyticsService, useValue: { emitUserAuthEvent: vi.fn() } },
      { provide: NativeBridgeService, useValue: bridge },
      { provide: ToastService, useValue: { error: toast, errorUnlessShown: toast, notify: toast } },
      { provide: TosDialogService, useValue: { checkAndShowDialog: checkTerms } },
    ],
  });
  const store = TestBed.inject(Store);
  const backend = TestBed.inject(HttpTestingController);
  const call = (ending: string) => backend.expectOne(({ url }) => url.endsWith(ending));
  const state = store.selectSignal(authenticationFeature.selectAuthenticationState);
  const open = (appName = 'demo') => {
    const appSettings = { url_name: appName, privacy: 'private', mfa_security: 'hide', ...settings } as AppSettings;
    store.dispatch(AppCoreActions.initialiseApp({ appName }));
    store.dispatch(AppCoreApiActions.loadAppSettingsSuccess({ appSettings }));
  };
  const enter = (appName?: string) => {
    open(appName);
    if (state().userAuthInfo) call('/edit-profile/').flush(MAYA);
    store.dispatch(AppCoreActions.initialiseAppSuccess());
  };
  const logIn = (info = newLogin('t')) => {
    store.dispatch(AuthenticationActions.login({ email: 'Maya@example.org', password: 'secret' }));
    call('/v2/apps/demo/auth/login/').flush(info);
  };
  const hasAccess = store.selectSignal(AuthenticationSelectors.selectHasAppAccess);
  return { store, backend, call, state, open, enter, logIn, hasAccess, checkTerms, toast };
}

describe('authentication', () => {
  beforeEach(() => localStorage.clear());
  afterEach(() => {
    vi.useRealTimers();
    localStorage.clear();
    sessionStorage.clear();
  });

  it('stores a login only after the code and the passcode are accepted and the person has loaded', () => {
    const { store, call, enter, logIn, hasAccess } = setUp({ toggle_passcode: true });
    enter();
    const info = newLogin('t', { mfa_required: true });
    const serverNow = Date.now() / 1000 + 30;
    logIn({ ...info, auth: { ...info.auth, iat: serverNow, exp: serverNow + 100 } });
    store.dispatch(AuthenticationActions.mfaValidate({ mfaCode: '123456', mfaTrust: true }));
    call('/validate-token/').flush({ otp_signature: 'trusted' });
    expect(hasAccess()).toBe(false);
    store.dispatch(AuthenticationActions.submitPasscode({ passcode: 'harbour' }));
    call('/verify-passcode/').flush({});
    expect([hasAccess(), readStorage('demo-auth-info')]).toEqual([true, null]);

    call('/edit-profile/').flush(MAYA);
    expect(readStorage('demo-auth-info')).toMatchObject({
      auth: { token: 't', exp: expect.closeTo(serverNow + 70, -1) as number },
      meta: { mfa_required: false, has_mfa_device: true },
    });
    expect([readStorage('passcodeToken'), readStorage('demo-otp-signature')]).toEqual([
      { demo: true },
      { otp_signature: 'trusted', api_url: environment.API_URL },
    ]);
    enter('other');
    expect(store.selectSignal(AuthenticationSelectors.selectIsPasscodeRequired)()).toBe(true);
  });

  it('an accepted code cancels other pending checks, which would complete the login a second time', () => {
    const { store, backend, enter, logIn } = setUp();
    enter();
    logIn(newLogin('t', { mfa_required: true }));
    for (const mfaCode of ['123456', '654321'])
      store.dispatch(AuthenticationActions.mfaValidate({ mfaCode, mfaTrust: false }));
    const [first, second] = backend.match(({ url }) => url.endsWith('/validate-token/'));
    second?.flush({ otp_signature: 'trusted' });
    expect(first?.cancelled).toBe(true);
  });

  it('a reload before the person has loaded doesn’t ask for the second factor again', () => {
    const { store, call, enter, hasAccess } = setUp();
    enter();
    store.dispatch(AuthenticationActions.ssoExchangeToken({ authToken: 'once' }));
    call('/auth/exchange-token/').flush(newLogin('t', { mfa_required: true }));
    store.dispatch(AuthenticationActions.mfaValidate({ mfaCode: '123456', mfaTrust: false }));
    call('/validate-token/').flush({ otp_signature: 'trusted' });
    call('/edit-profile/');
    enter();
    expect(hasAccess()).toBe(true);
  });

  it('registers and logs in a new user, and sends one request for a double tap', () => {
    const { store, call, enter, state } = setUp();
    enter();
    const user = { email: 'Maya@Example.org', password: 'secret', firstName: 'Maya', lastName: 'Okafor' };
    store.dispatch(AuthenticationActions.registerUser(user));
    store.dispatch(AuthenticationActions.registerUser(user));
    const registration = call('/auth/register/');
    expect(registration.request.body).toMatchObject({ email: 'maya@example.org', first_name: 'Maya' });
    registration.flush(newLogin('t'));
    call('/edit-profile/').flush(MAYA);
    expect([state().authenticatedPerson, readStorage('demo-auth-info')]).toEqual([MAYA, storedLogin('t')]);
  });

  describe('a registration', () => {
    const begin = () => {
      vi.useFakeTimers();
      const { store, backend, call, enter, state } = setUp();
      enter();
      const user = { email: 'Maya@Example.org', password: 'secret', firstName: 'Maya', lastName: 'Okafor' };
      store.dispatch(AuthenticationActions.registerUser(user));
      const expectLogin = () => {
        call('/edit-profile/').flush(MAYA);
        expect(state().authenticatedPerson).toEqual(MAYA);
        backend.verify({ ignoreCancelled: true });
      };
      return { call, expectLogin, first: call('/auth/register/') };
    };

    it.each([
      ['a lost response', 'logs in if it exists', true, '/auth/login/'],
      ['a lost response', 'registers again if it doesn’t exist', false, '/auth/register/'],
      ['a minute without a response', 'logs in if it exists', true, '/auth/login/'],
      ['a minute without a response', 'registers again if it doesn’t exist', false, '/auth/register/'],
    ])('after %s, checks the account, and %s', (reason, _, can_login, next) => {
      const { call, expectLogin, first } = begin();
      if (reason === 'a lost response') first.error(new ProgressEvent('error'));
      vi.advanceTimersByTime(reason === 'a lost response' ? 500 : 60_000);
      call('/check-email/').flush({ can_login });
      const request = call(next);
      expect(request.request.body).toMatchObject({ email: 'maya@example.org', password: 'secret' });
      request.flush(newLogin('t'));
      expectLogin();
    });

    it('uses a late response to the first request, and cancels the second request', () => {
      const { call, expectLogin, first } = begin();
      vi.advanceTimersByTime(60_000);
      call('/check-email/').flush({ can_login: false });
      const second = call('/auth/register/');
      first.flush(newLogin('t'));
      expect(second.cancelled).toBe(true);
      expectLogin();
    });

    it.each([429, 503])('keeps waiting for the first response if the account check fails with a %i', (status) => {
      const { call, expectLogin, first } = begin();
      vi.advanceTimersByTime(60_000);
      call('/check-email/').flush({}, { status, statusText: 'Busy' });
      vi.advanceTimersByTime(1000);
      first.flush(newLogin('t'));
      expectLogin();
    });

    it('logs in if the second request is rejected because the first one has created the account', () => {
      const { call, expectLogin } = begin();
      vi.advanceTimersByTime(60_000);
      call('/check-email/').flush({ can_login: false });
      call('/auth/register/').flush({}, { status: 400, statusText: 'Taken' });
      call('/check-email/').flush({ can_login: true });
      call('/auth/login/').flush(newLogin('t'));
      expectLogin();
    });
  });

  it('restores a login in the old format, and a logout removes only the records of the login', () => {
    writeStorage('pv-token', newLogin('legacy'));
    const { store, enter, state } = setUp();
    enter();
    expect(state()).toMatchObject({ userAuthInfo: newLogin('legacy'), authenticatedPerson: MAYA });
    const { anonymousToken } = state();
    store.dispatch(AuthenticationActions.mfaDismissPrompt({ askAgain: true }));
    store.dispatch(AuthenticationActions.mfaDismissPrompt({ askAgain: false }));
    store.dispatch(AuthenticationActions.logout());
    expect(Object.keys(localStorage).sort()).toEqual(['anon-token', 'demo-mfa-dismissed-forever']);
    enter();
    expect(state()).toMatchObject({ userAuthInfo: undefined, anonymousToken, hasDismissedMfa: true });
  });

  it.each([
    ['person is rejected', 404, false],
    ['person and login are rejected', 401, true],
  ])("restarts as a visitor if the %s, and removes the portal's login too", (_, status, isExpired) => {
    writeStorage('demo-auth-info', newLogin('t'));
    writeStorage('expo-auth-info', newLogin('p'));
    writeStorage('demo-portal-config', { portal: 'expo', target: 'demo' });
    const { store, call, open } = setUp();
    open();
    const person = call('/edit-profile/');
    if (isExpired) store.dispatch(AuthInterceptorActions.refreshTokenFailure({ error: null }));
    person.flush({}, { status, statusText: 'No' });
    expect([readStorage('demo-auth-info'), readStorage('expo-auth-info')]).toEqual([null, null]);
    expect(store.selectSignal(appCoreFeature.selectAppSettings)()).toBeUndefined();
  });

  it('restarts, and reports an invalid session, if the token refresh fails with a 403', () => {
    writeStorage('demo-auth-info', newLogin('t'));
    const { store, enter, toast } = setUp();
    enter();
    store.dispatch(AuthInterceptorActions.refreshTokenFailure({ error: new HttpErrorResponse({ status: 403 }) }));
    expect(toast.mock.calls).toEqual([['UNAUTHORISED_TOAST_MESSAGE']]);
    expect([readStorage('demo-auth-info'), store.selectSignal(appCoreFeature.selectAppSettings)()]).toEqual([
      null,
      undefined,
    ]);
  });

  it.each([500, 429, 0])(
    'fails the start, and keeps the stored login, if the person fails to load with status %i',
    (status) => {
      writeStorage('demo-auth-info', newLogin('t'));
      const { store, call, open } = setUp();
      open();
      const person = call('/edit-profile/');
      if (status) person.flush({}, { status, statusText: 'Busy' });
      else person.error(new ProgressEvent('error'));
      expect(readStorage('demo-auth-info')).toEqual(newLogin('t'));
      expect(store.selectSignal(appCoreFeature.selectAppStalled)()).toBe(true);
    },
  );

  it('a successful or failed token refresh keeps another tab’s logout or later login', () => {
    const later = newLogin('later');
    later.auth.iat = 1;
    writeStorage('demo-auth-info', newLogin('t'));
    const { store, enter } = setUp();
    enter();
    localStorage.removeItem('demo-auth-info');
    store.dispatch(AuthInterceptorActions.refreshTokenSuccess({ basicAuth: { token: 'new', iat: 0, exp: 0 } }));
    expect(readStorage('demo-auth-info')).toBeNull();
    writeStorage('demo-auth-info', later);
    store.dispatch(AuthInterceptorActions.refreshTokenFailure({ error: null }));
    expect(readStorage('demo-auth-info')).toEqual(later);
  });

  it.each([
    ['logs out', AuthenticationActions.logout()],
    ['is rejected', AuthInterceptorActions.refreshTokenFailure({ error: null })],
  ])('keeps another user’s login in the storage when the first user %s', (_, end) => {
    const first = newLogin('t');
    first.auth.iat = 1;
    writeStorage('demo-auth-info', first);
    const { store, enter } = setUp();
    enter();
    const record = { ...newLogin('tom'), user: { username: 'tom@example.org' } };
    writeStorage('demo-auth-info', record);
    store.dispatch(end);
    expect(readStorage('demo-auth-info')).toMatchObject(record);
  });

  it('a second logout keeps the login that another tab has stored since the first one', () => {
    writeStorage('demo-auth-info', newLogin('t'));
    const { store, enter } = setUp();
    enter();
    store.dispatch(AuthenticationActions.logout());
    writeStorage('demo-auth-info', newLogin('later'));
    store.dispatch(AuthenticationActions.logout({ staysInPortal: true }));
    expect(readStorage('demo-auth-info')).toEqual(newLogin('later'));
  });

  it('stores a new refresh token in each login with the old one, and changes nothing else', () => {
    const shared = { ...newLogin('event'), auth: newLogin('t').auth };
    writeStorage('demo-auth-info', newLogin('t'));
    writeStorage('expo-auth-info', shared);
    writeStorage('gala-auth-info', newLogin('own'));
    const { store, enter } = setUp();
    enter();
    const meta = { mfa_required: false, has_mfa_device: true };
    writeStorage('demo-auth-info', { ...newLogin('t'), meta });
    const basicAuth = { token: 'new', refresh_token: 'next', iat: 1, exp: 1 };
    store.dispatch(AuthInterceptorActions.refreshTokenSuccess({ basicAuth }));
    expect(['demo', 'expo', 'gala'].map((app) => readStorage(`${app}-auth-info`))).toMatchObject([
      { auth: { token: 'new', refresh_token: 'next' }, meta },
      { auth: { token: 't', refresh_token: 'next' } },
      newLogin('own'),
    ]);
  });

  it('keeps the passcodes that other tabs have stored, and adopts their anonymous token', () => {
    const { store, enter, state } = setUp();
    enter();
    writeStorage('passcodeToken', { gala: true });
    store.dispatch(AuthenticationApiActions.submitPasscodeSuccess({ appName: 'demo', passcode: 'harbour' }));
    expect(readStorage('passcodeToken')).toEqual({ gala: true, demo: true });
    writeStorage('anon-token', { $$_: 'theirs' });
    window.dispatchEvent(new StorageEvent('storage'));
    expect(state().anonymousToken).toBe('theirs');
  });

  it('ignores the stored login of another server', () => {
    writeStorage('demo-auth-info', { ...newLogin('t'), api_url: 'https://api.elsewhere.example/' });
    const { enter, state } = setUp();
    enter();
    expect(state().userAuthInfo).toBeUndefined();
  });

  it("keeps a portal's login and its event's apart, but shares the dismissal of the second factor", () => {
    writeStorage('expo-auth-info', newLogin('portal'));
    writeStorage('demo-portal-config', { portal: 'expo', target: 'demo' });
    writeStorage('demo-mfa-dismissed', { $$_: true });
    writeStorage('demo-otp-signature', { otp_signature: 'of an earlier login', api_url: environment.API_URL });
    const { store, enter, state, hasAccess } = setUp({ mfa_security: 'password' });
    enter('expo');
    const portalLogin = newLogin('portal');
    const eventLogin = { ...portalLogin, auth: { ...portalLogin.auth, token: 'child' } };
    store.dispatch(AuthenticationActions.setUserAuthInfo({ userAuthInfo: eventLogin, app: 'demo' }));
    store.dispatch(AuthenticationActions.mfaSetOtpSignature({ otpSignature: 'trusted' }));
    expect([state().userAuthInfo, readStorage('expo-auth-info')]).toEqual([portalLogin, portalLogin]);

    store.dispatch(AppCoreActions.initialiseApp({ appName: 'demo' }));
    expect(state()).toMatchObject({ userAuthInfo: undefined, otpSignature: undefined });
    enter();
    expect(state()).toMatchObject({ userAuthInfo: eventLogin, otpSignature: 'trusted' });
    expect(hasAccess()).toBe(true);
  });

  it('a logout also ends the logins that the portal has opened in its events, but not an event’s own login', () => {
    writeStorage('demo-auth-info', newLogin('portal'));
    writeStorage('gala-auth-info', newLogin('own'));
    const { store, enter } = setUp();
    enter();
    const openFromPortal = (app: string) =>
      store.dispatch(AuthenticationActions.setUserAuthInfo({ userAuthInfo: newLogin('portal'), app }));
    ['expo', 'gala'].forEach(openFromPortal);
    for (const app of ['expo', 'gala']) sessionStorage.setItem(`${app}-drafts`, '[]');
    store.dispatch(AuthenticationActions.logout());
    expect(Object.keys(localStorage).sort()).toEqual(['anon-token', 'gala-auth-info']);
    expect(Object.keys(sessionStorage).filter((key) => key.endsWith('-drafts'))).toEqual(['gala-drafts']);
    expect(readStorage('gala-auth-info')).toMatchObject({ opened_by: ['gala'] });
  });

  it('if a portal’s login is rejected, its events stay logged in until another user logs in to the portal', () => {
    writeStorage('demo-auth-info', newLogin('portal'));
    const { store, call, enter, logIn } = setUp();
    enter();
    store.dispatch(AuthenticationActions.setUserAuthInfo({ userAuthInfo: newLogin('portal'), app: 'expo' }));
    store.dispatch(AuthInterceptorActions.refreshTokenFailure({ error: null }));
    expect([readStorage('demo-auth-info'), readStorage('expo-auth-info')]).toMatchObject([null, newLogin('portal')]);

    logIn({ ...newLogin('tom'), user: { username: 'tom@example.org', valid_email: true } });
    call('/edit-profile/').flush(MAYA);
    expect([readStorage('demo-auth-info'), readStorage('expo-auth-info')]).toMatchObject([
      { auth: { token: 'tom' } },
      null,
    ]);
  });

  it('keeps the login if the check of the terms fails, and ends it if the user declines the terms', () => {
    writeStorage('demo-auth-info', newLogin('t'));
    const { enter, hasAccess, checkTerms } = setUp();
    checkTerms.mockReturnValueOnce(throwError(() => new Error())).mockReturnValueOnce(of(false));
    enter();
    expect(hasAccess()).toBe(true);
    enter();
    expect([hasAccess(), readStorage('demo-auth-info')]).toEqual([false, null]);
  });

  it('sends profile changes in order, reports a failure, and cancels pending requests on logout', () => {
    writeStorage('demo-auth-info', newLogin('t'));
    const { store, backend, call, enter, logIn, state, toast } = setUp();
    enter();
    const patch = (title: string) =>
      store.dispatch(AuthenticationActions.patchAuthenticatedPerson({ patch: { title } }));
    ['Dr', 'Prof', 'Dame'].forEach(patch);
    call('/edit-profile/').flush({}, FAILED);
    expect(toast).toHaveBeenCalledOnce();
    store.dispatch(AuthenticationActions.refreshDownloadToken());
    const late = [call('/edit-profile/'), call('/get-download-token/')];
    store.dispatch(AuthenticationActions.logout());
    expect(late.map(({ cancelled }) => cancelled)).toEqual([true, true]);
    backend.verify({ ignoreCancelled: true });

    logIn();
    call('/edit-profile/').flush(MAYA);
    patch('Mx');
    call('/edit-profile/').flush({ ...MAYA, title: 'Mx' });
    expect(state().authenticatedPerson?.title).toBe('Mx');
  });

  it('a verification token can’t change the path of its request', () => {
    const { store, backend, call } = setUp();
    store.dispatch(AuthenticationActions.verifyEmailAddress({ token: '..' }));
    backend.verify();
    store.dispatch(AuthenticationActions.verifyEmailAddress({ token: '../a?b' }));
    call('/users/verify-email/..%2Fa%3Fb/');
  });

  it('a native build logs in through the in-app browser, and backs up the login until the logout', async () => {
    const listeners = new Map<string, (page?: { url: string }) => void>();
    const copies = new Map<string, string>();
    const InAppBrowser = {
      addListener: (name: string, listener: () => void) => {
        listeners.set(name, listener);
        return { remove: () => listeners.delete(name) };
      },
      openInWebView: vi.fn(),
      close: () => listeners.get('browserClosed')?.(),
    };
    const Preferences = {
      set: ({ key, value }: { key: string; value: string }) => copies.set(key, value),
      remove: ({ key }: { key: string }) => copies.delete(key),
    };
    const { store, call, enter, hasAccess, toast } = setUp(
      { mfa_security: 'password' },
      {
        isNative: true,
        isPluginAvailable: (name: string) => name === 'Preferences',
        app: { App: { getInfo: () => ({ id: 'com.acme.demo' }) } },
        browser: { InAppBrowser },
        storage: { Preferences },
      },
    );
    enter();
    store.dispatch(AuthenticationActions.ssoOpenLogin({ loginUrl: 'javascript:alert(1)' }));
    await vi.waitFor(() => expect(toast).toHaveBeenCalled());
    store.dispatch(AuthenticationActions.ssoOpenLogin({ loginUrl: 'https://id.example/' }));
    await vi.waitFor(() => expect(InAppBrowser.openInWebView).toHaveBeenCalledOnce());
    for (const url of ['https://id.example/password', 'https://id.example/done?token=once']) {
      listeners.get('browserPageNavigationCompleted')?.({ url });
    }
    const exchange = call('/auth/exchange-token/');
    expect([exchange.request.body, listeners.size]).toEqual([{ token: 'once' }, 0]);
    exchange.flush({ ...newLogin('t'), otp_signature: 'trusted' });
    await vi.waitFor(() => expect(copies.get('demo-auth-info')).toBe(JSON.stringify(storedLogin('t'))));
    // The backup also contains the records that a restored login needs. Without the signature, the server rejects the
    // login. Without the presence record, the user appears offline.
    writeStorage('demo-presence', { signIn: 'kept' });
    store.dispatch(RealtimeApiActions.initialiseFirebaseSuccess());
    await vi.waitFor(() => expect(copies.get('demo-presence')).toMatch('kept'));
    expect(copies.get('demo-otp-signature')).toMatch('trusted');

    call('/edit-profile/').flush(MAYA);
    enter();
    expect(hasAccess()).toBe(true);
    // A phone may clear the storage while the app runs.
    localStorage.clear();
    store.dispatch(RealtimeApiActions.refreshFirebaseSuccess());
    await new Promise((resolve) => setTimeout(resolve));
    expect(copies.has('demo-auth-info')).toBe(true);
    store.dispatch(AuthenticationActions.logout());
    await vi.waitFor(() => expect(copies.size).toBe(0));

    // The marker `not-cleared` exists, so the phone has not cleared the storage. A missing login has therefore ended,
    // for example through another user's login.
    copies.set('demo-auth-info', 'ended');
    writeStorage('not-cleared', {});
    store.dispatch(RealtimeApiActions.refreshFirebaseSuccess());
    await vi.waitFor(() => expect(copies.size).toBe(0));
  });
});
