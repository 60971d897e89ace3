import { TestBed } from '@angular/core/testing';
import { AppCoreActions, AppCoreApiActions } from '@core/app/app-core.actions';
import type { AppSettings } from '@core/app/app-settings.model';
import { AuthInterceptorActions } from '@core/authentication/auth-interceptor.actions';
import { AuthenticationActions, AuthenticationApiActions } from '@core/authentication/authentication.actions';
import type { AuthenticatedPerson } from '@core/authentication/authentication.model';
import { DeviceService } from '@core/device/native/device.service';
import { provideEffects } from '@ngrx/effects';
import { newLogin } from '@testing/logins';
import { setUpStore } from '@testing/store-test-bed';
import { firstValueFrom, Subject } from 'rxjs';
import { afterEach, expect, test, vi } from 'vitest';
import { FirebaseService } from './firebase.service';
import { PresenceEffects } from './presence.effects';

afterEach(() => void vi.useRealTimers());

async function setUp(signInWithToken: (token: string) => Promise<void>, updatePresence: () => Promise<void>) {
  vi.useFakeTimers();
  const firebase = { isConfigured: true, signInWithToken, updatePresence, signOut: () => Promise.resolve() };
  const { dispatch } = setUpStore(provideEffects(PresenceEffects), { provide: FirebaseService, useValue: firebase });
  TestBed.inject(DeviceService).setDeviceId();
  const authenticatedPerson = {} as AuthenticatedPerson;
  const appSettings = { privacy: 'public', mfa_security: 'hide' } as AppSettings;
  dispatch(AuthenticationActions.setUserAuthInfo({ userAuthInfo: newLogin('first') }));
  dispatch(AuthenticationApiActions.refreshAuthenticatedPersonSuccess({ authenticatedPerson }));
  dispatch(AppCoreApiActions.loadAppSettingsSuccess({ appSettings }));
  dispatch(AppCoreActions.initialiseAppSuccess());
  await vi.advanceTimersByTimeAsync(1000);
  const renewLogin = (firebase_token: string) => {
    const basicAuth = { ...newLogin('renewed').auth, firebase_token };
    dispatch(AuthInterceptorActions.refreshTokenSuccess({ basicAuth }));
    return vi.advanceTimersByTimeAsync(60_000);
  };
  return { dispatch, renewLogin };
}

test('a failed presence write does not stop the next one, and after a logout, no sign-in or write follows', async () => {
  const signInWithToken = vi.fn(() => Promise.resolve());
  const updatePresence = vi.fn(() => Promise.reject(new Error('refused')));
  const { dispatch, renewLogin } = await setUp(signInWithToken, updatePresence);
  await renewLogin('next');
  expect(signInWithToken.mock.calls).toEqual([['f'], ['next']]);
  expect(updatePresence).toHaveBeenCalledTimes(3);

  dispatch(AuthenticationActions.logout());
  await renewLogin('ended');
  expect([signInWithToken.mock.calls.length, updatePresence.mock.calls.length]).toEqual([2, 3]);
});

test('only one presence write is pending while offline', async () => {
  const connection$ = new Subject<void>();
  const updatePresence = vi.fn(() => firstValueFrom(connection$));
  await setUp(() => Promise.resolve(), updatePresence);
  await vi.advanceTimersByTimeAsync(30 * 60_000);
  expect(updatePresence).toHaveBeenCalledOnce();
  connection$.next();
  await vi.advanceTimersByTimeAsync(60_000);
  expect(updatePresence).toHaveBeenCalledTimes(2);
});

test('a sign-in is retried after a network error, but after a rejected token only with the next token', async () => {
  const rejectedToken = Object.assign(new Error('spent'), { code: 'auth/invalid-custom-token' });
  const signInWithToken = vi.fn(() => Promise.resolve());
  signInWithToken.mockRejectedValueOnce(new Error('lost')).mockRejectedValueOnce(rejectedToken);
  const updatePresence = vi.fn(() => Promise.resolve());
  const { renewLogin } = await setUp(signInWithToken, updatePresence);
  await vi.advanceTimersByTimeAsync(600_000);
  expect([signInWithToken.mock.calls.length, updatePresence.mock.calls.length]).toEqual([2, 0]);

  await renewLogin('next');
  expect([signInWithToken.mock.calls.length, updatePresence.mock.calls.length]).toEqual([3, 2]);
});
