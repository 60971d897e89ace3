import { HttpClient, provideHttpClient, withInterceptors, type HttpErrorResponse } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting, type TestRequest } from '@angular/common/http/testing';
import { DestroyRef } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { TestBed } from '@angular/core/testing';
import { ReadRetryService } from '@core/api/http/read-retry.service';
import { MAX_RETRIES } from '@core/api/http/retry.interceptors';
import { wasErrorShown } from '@core/api/http/shown-errors';
import { AppCoreActions } from '@core/app/app-core.actions';
import { appCoreFeature } from '@core/app/app-core.reducer';
import { AuthenticationActions, AuthenticationApiActions } from '@core/authentication/authentication.actions';
import { authenticationFeature } from '@core/authentication/authentication.reducer';
import { WindowToken } from '@core/device/browser/window.token';
import { NavigationHistoryService } from '@core/navigation/history/navigation-history.service';
import { DialogService } from '@core/overlays/dialogs/dialog.service';
import { ToastService } from '@core/overlays/notifications/toast.service';
import { environment } from '@environments/environment';
import { Actions, ofType } from '@ngrx/effects';
import { provideState, provideStore, Store } from '@ngrx/store';
import { newLogin } from '@testing/logins';
import { first, of, Subject } from 'rxjs';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { HTTP_INTERCEPTOR_CHAIN } from './http-interceptors';

const API = environment.API_URL;
const NOTES = `${API}apps/demo/notes/`;
const REFRESH = `${API}apps/demo/refresh-token/`;
const RENEWED = { token: 'new', iat: 0, exp: 0 };

const respondWithError = (request: TestRequest, status: number, body = {}) =>
  request.flush(body, { status, statusText: 'No' });

// By default, `navigator` has no `locks`, so that a token refresh starts immediately.
function setUp(userAuthInfo = newLogin('old'), navigator: object = {}) {
  const toast = vi.fn();
  const dialogClosed = new Subject<void>();
  const showError = vi.fn(() => dialogClosed);
  TestBed.configureTestingModule({
    providers: [
      provideHttpClient(withInterceptors(HTTP_INTERCEPTOR_CHAIN)),
      provideHttpClientTesting(),
      provideStore(),
      provideState(appCoreFeature),
      provideState(authenticationFeature),
      { provide: WindowToken, useValue: Object.assign(new EventTarget(), { localStorage, navigator }) },
      { provide: ToastService, useValue: { error: toast } },
      { provide: DialogService, useValue: { showError } },
      { provide: NavigationHistoryService, useValue: { canGoBack: () => of(false) } },
    ],
  });
  const store = TestBed.inject(Store);
  const logIn = (info: typeof userAuthInfo) =>
    store.dispatch(AuthenticationApiActions.loginGetTokenSuccess({ appName: 'demo', userAuthInfo: info }));
  store.dispatch(AppCoreActions.initialiseApp({ appName: 'demo' }));
  store.dispatch(AppCoreActions.initialiseAppSuccess());
  logIn(userAuthInfo);

  const backend = TestBed.inject(HttpTestingController);
  const login = store.selectSignal(authenticationFeature.selectUserAuthInfo);
  const errors: HttpErrorResponse[] = [];
  const send = (url = NOTES) => {
    TestBed.inject(HttpClient)
      .get(url)
      // Unsubscribes after the test, because a request without a response would be sent again.
      .pipe(takeUntilDestroyed(TestBed.inject(DestroyRef)))
      .subscribe({ error: (error: HttpErrorResponse) => errors.push(error) });
    return backend.expectOne(url);
  };
  const statuses = () => errors.map(({ status }) => status);
  return { store, backend, send, logIn, login, errors, statuses, toast, showError, dialogClosed };
}

describe('the request chain', () => {
  beforeEach(() => localStorage.clear());
  afterEach(() => {
    vi.restoreAllMocks();
    vi.useRealTimers();
    localStorage.clear();
  });

  it.each([
    [NOTES, true],
    [`${API}users/get-download-token/`, true],
    [`${API}apps/other/`, false],
    [`${API}v2/apps/demo2/auth/login/`, false],
    [`https://evil.example/?x=${NOTES}`, false],
  ])('sends credentials to %s: %s', (url, sent) => {
    const { store, send } = setUp();
    store.dispatch(AuthenticationActions.mfaSetOtpSignature({ otpSignature: 'trusted' }));
    const { headers } = send(url).request;
    expect([headers.get('Authorization'), headers.get('OTPSignature')]).toEqual(
      sent ? ['Token old', 'trusted'] : [null, null],
    );
  });

  it('sends how the user opened the event, except with login requests', () => {
    localStorage.setItem('demo-portal-config', '{"portal":"expo","target":"demo"}');
    const { store, send } = setUp();
    store.dispatch(AppCoreActions.initialisePushNotificationsSuccess({ osUserId: 'push' }));
    const sent = ({ request }: TestRequest) =>
      ['X-PV-APP-ENTRY-POINT', 'X-ONESIGNAL-USER-ID'].map((name) => request.headers.get(name));
    expect(sent(send())).toEqual(['expo', 'push']);
    expect(sent(send(`${API}v2/apps/demo/auth/login/`))).toEqual([null, null]);
  });

  it('refreshes the token once for ten 401 responses, and not again if the resent requests fail too', () => {
    const { backend, send, login, statuses } = setUp();
    const late = send();
    Array.from({ length: 9 }, () => send()).forEach((request) => respondWithError(request, 401));
    const refresh = backend.expectOne(REFRESH);
    expect(refresh.request.body).toEqual({ refresh_token: 'old-refresh' });
    refresh.flush(RENEWED);
    respondWithError(late, 401);

    const repeats = backend.match(NOTES);
    expect(repeats.map(({ request }) => request.headers.get('Authorization'))).toEqual(Array(10).fill('Token new'));
    expect(login()?.auth).toMatchObject({ token: 'new', refresh_token: 'old-refresh' });
    repeats.forEach((request) => respondWithError(request, 401));
    expect(statuses()).toHaveLength(10);
    backend.verify();
  });

  it.each([
    { status: 401, ends: true },
    { status: 403, ends: true },
    { status: 500, ends: false },
    { status: 0, ends: false },
  ])('fails pending requests if the token refresh gets a $status, and ends the login: $ends', ({ status, ends }) => {
    const { backend, send, login, errors, statuses } = setUp();
    [send(), send()].forEach((request) => respondWithError(request, 401));
    respondWithError(backend.expectOne(REFRESH), status);
    expect(statuses()).toEqual([status, status]);
    expect([!login(), wasErrorShown(errors[0])]).toEqual([ends, ends]);
  });

  it.each([{}, null])('ends the login if the token refresh returns %j instead of a token', (body) => {
    const { backend, send, login, statuses } = setUp();
    respondWithError(send(), 401);
    backend.expectOne(REFRESH).flush(body);
    backend.verify();
    expect([login(), statuses()]).toEqual([undefined, [401]]);
  });

  it('uses the token that another tab has refreshed, instead of a refresh or the end of the login', () => {
    const { backend, send, login, statuses } = setUp();
    const storeFromOtherTab = (info: object) => localStorage.setItem('demo-auth-info', JSON.stringify(info));
    const expectSentWith = (token: string) => {
      const repeat = backend.expectOne(NOTES);
      expect(repeat.request.headers.get('Authorization')).toBe(`Token ${token}`);
      return repeat;
    };
    storeFromOtherTab(newLogin('theirs'));
    respondWithError(send(), 401);
    respondWithError(expectSentWith('theirs'), 401);

    const refresh = backend.expectOne(REFRESH);
    expect(refresh.request.body).toEqual({ refresh_token: 'theirs-refresh' });
    storeFromOtherTab(newLogin('latest'));
    respondWithError(refresh, 401);
    expectSentWith('latest').flush([]);
    expect([login()?.auth.token, statuses()]).toEqual(['latest', []]);

    // Another tab has stored the credentials of another user, which this tab must not use.
    storeFromOtherTab({ ...newLogin('next'), user: { username: 'tom@example.org', valid_email: true } });
    respondWithError(send(), 401);
    respondWithError(backend.expectOne(REFRESH), 401);
    expect(login()).toBeUndefined();
  });

  it('sends a refresh token only once, even if the response takes minutes', () => {
    vi.useFakeTimers();
    const { backend, send, statuses } = setUp();
    respondWithError(send(), 401);
    const refresh = backend.expectOne(REFRESH);
    vi.advanceTimersByTime(300_000);
    respondWithError(send(`${NOTES}1/`), 401);
    backend.verify();
    refresh.flush(RENEWED);
    expect(backend.match(({ headers }) => headers.get('Authorization') === 'Token new')).toHaveLength(2);
    expect(statuses()).toEqual([]);
  });

  it('keeps a refreshed token if the user has verified their e-mail address meanwhile', () => {
    const { store, backend, send, login, statuses } = setUp();
    respondWithError(send(), 401);
    store.dispatch(AuthenticationApiActions.verifyEmailAddressSuccess({ isForLogin: true }));
    backend.expectOne(REFRESH).flush(RENEWED);
    backend.expectOne(NOTES).flush([]);
    expect([login()?.auth.token, statuses()]).toEqual(['new', []]);
  });

  it.each(['refreshes the token', 'is frozen'])('waits with the token refresh while another tab %s', async (state) => {
    vi.useFakeTimers();
    const request = (name: string, { signal }: LockOptions, use: (lock: object | null) => unknown) =>
      new Promise((resolve, reject) => {
        signal?.addEventListener('abort', () => reject(signal.reason as DOMException));
        // Another tab holds the lock "token-refresh". If that tab seems to be frozen, this tab requests a second lock,
        // which is free.
        if (!signal) resolve(use(name === 'token-refresh' ? null : {}));
        else if (state !== 'is frozen') resolve(use({}));
      });
    const { backend, send } = setUp(undefined, { locks: { request } });
    respondWithError(send(), 401);
    await vi.advanceTimersByTimeAsync(1000);
    backend.verify();

    if (state === 'is frozen') {
      await vi.advanceTimersByTimeAsync(65_000);
      backend.expectOne(REFRESH).flush(RENEWED);
    } else {
      // Only now can this tab read the credentials that the other tab has stored.
      localStorage.setItem('demo-auth-info', JSON.stringify(newLogin('new')));
      TestBed.inject(WindowToken).dispatchEvent(new StorageEvent('storage'));
    }
    await vi.advanceTimersByTimeAsync(0);
    expect(backend.expectOne(NOTES).request.headers.get('Authorization')).toBe('Token new');
  });

  it('refreshes the token without a lock if the browser blocks site data and locks', async () => {
    const request = () => Promise.reject(new DOMException('Denied', 'SecurityError'));
    const { backend, send } = setUp(undefined, { locks: { request } });
    respondWithError(send(), 401);
    await expect.poll(() => backend.match(REFRESH)).toHaveLength(1);
  });

  it('uses the stored refresh token if the login has none, and ends the login without either', () => {
    const login = newLogin('old');
    localStorage.setItem('pv-token', '{"refresh_token":"legacy"}');
    const chain = setUp({ ...login, auth: { ...login.auth, refresh_token: null } });
    respondWithError(chain.send(), 401);
    const refresh = chain.backend.expectOne(REFRESH);
    expect(refresh.request.body).toEqual({ refresh_token: 'legacy' });

    refresh.flush({ ...RENEWED, refresh_token: '' });
    localStorage.clear();
    respondWithError(chain.send(`${NOTES}1/`), 401);
    expect(chain.login()).toBeUndefined();
  });

  it.each([200, 401, 403])("keeps the next user's login if the last user's token refresh ends with a %i", (status) => {
    const { store, backend, send, logIn, login, statuses } = setUp();
    const slow = send();
    respondWithError(send(), 401);
    const refresh = backend.expectOne(REFRESH);
    store.dispatch(AuthenticationActions.logout());
    logIn(newLogin('next'));

    refresh.flush(RENEWED, { status, statusText: 'Late' });
    respondWithError(slow, 401);
    expect(login()).toEqual(newLogin('next'));
    expect(statuses()).toHaveLength(2);
    backend.verify();
  });

  it.each([
    ['notes/', 429, 6, 9300],
    ['notes/', 503, 6, 9300],
    ['notes/', 500, 1, 0],
    ['check-email/', 500, 6, 9300],
    ['auth/login/', 429, 6, 9300],
    ['auth/register/', 500, 1, 0],
    ['auth/login/', 400, 1, 0],
    ['auth/login/', 503, 36, 7 * 9300],
  ])(
    'sends a request to %s that always gets a %i %i times, within at least %i ms',
    (path, status, times, milliseconds) => {
      vi.useFakeTimers({ now: 0 });
      vi.spyOn(Math, 'random').mockReturnValue(0);
      const { backend, send, statuses } = setUp();
      const url = `${API}apps/demo/${path}`;
      respondWithError(send(url), status);
      let sent = 1;
      while (statuses().length === 0 && Date.now() < 100_000) {
        vi.advanceTimersByTime(100);
        for (const request of backend.match(url)) {
          sent++;
          respondWithError(request, status);
        }
      }
      expect([sent, Date.now()]).toEqual([times, milliseconds]);
    },
  );

  it('retries a busy server again after a success, even if the subscriber took only the first value', () => {
    vi.useFakeTimers();
    const { backend, send, statuses } = setUp();
    TestBed.inject(ReadRetryService).tooBusyCounts.set(NOTES, MAX_RETRIES);
    TestBed.inject(HttpClient).get(NOTES).pipe(first()).subscribe();
    backend.expectOne(NOTES).flush([]);
    respondWithError(send(), 503);
    vi.advanceTimersByTime(1000);
    backend.expectOne(NOTES);
    expect(statuses()).toEqual([]);
  });

  it.each([
    [['First', 'Second'], 'First'],
    ['Only', 'Only'],
    [[], undefined],
  ])('shows the server message %j before the caller gets the error', (messages, message) => {
    const { send, errors, showError, dialogClosed } = setUp();
    respondWithError(send(), 400, { non_field_errors: messages });
    expect([showError.mock.calls, errors]).toEqual([[[{ message }]], []]);
    dialogClosed.complete();
    expect(errors.map(wasErrorShown)).toEqual([true]);
  });

  it('shows the server message of a failed file download', async () => {
    const { backend, showError } = setUp();
    TestBed.inject(HttpClient).get(NOTES, { responseType: 'blob' }).subscribe({ error: vi.fn() });
    const body = new Blob([JSON.stringify({ non_field_errors: ['Nothing to export'] })]);
    backend.expectOne(NOTES).flush(body, { status: 400, statusText: 'No' });
    await vi.waitFor(() => expect(showError).toHaveBeenCalledWith({ message: 'Nothing to export' }));
  });

  it('shows the server message in a toast if the dialog fails to load', () => {
    const { send, statuses, toast, dialogClosed } = setUp();
    respondWithError(send(), 400, { non_field_errors: ['Only members'] });
    dialogClosed.error(new Error('Its script is lost.'));
    expect([statuses(), toast.mock.calls]).toEqual([[400], [['Only members']]]);
  });

  it.each([
    [NOTES, true],
    [`${API}apps/demo/`, false],
    [`${API}apps/demo/modules/1/portal/apps/2/authorize/`, false],
    [`${API}apps/demo/mbookings/meeting/5/`, false],
    ['https://uploads.example/', false],
  ])('shows a toast and opens the home page after a 403 from %s: %s', (url, handled) => {
    const { send, toast, statuses } = setUp();
    const goHome = vi.fn();
    TestBed.inject(Actions).pipe(ofType(AppCoreActions.navigateHome)).subscribe(goHome);
    respondWithError(send(url), 403);
    expect(statuses()).toEqual([403]);
    expect([toast.mock.calls, goHome.mock.calls.length]).toEqual(handled ? [[['UNAVAILABLE_RESOURCE']], 1] : [[], 0]);
  });
});
