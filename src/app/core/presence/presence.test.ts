import { TestBed } from '@angular/core/testing';
import { provideEffects } from '@ngrx/effects';
import { loginWith } from '@testing/logins';
import { setUpStore } from '@testing/store-test-bed';
import { afterEach, expect, test, vi } from 'vitest';
import { AuthInterceptorActions } from '../authentication/auth-interceptor.actions';
import { AppCoreActions, AppCoreApiActions } from '../app-core/app-core.actions';
import type { AppSettings } from '../app-core/app-settings.model';
import { AuthenticationActions, AuthenticationApiActions } from '../authentication/authentication.actions';
import type { AuthenticatedPerson } from '../authentication/authentication.model';
import { DeviceService } from '../native/device.service';
import { RealtimeApiActions } from '../realtime/realtime.actions';
import { FirebaseService } from './firebase.service';
import { PresenceEffects } from './presence.effects';

afterEach(() => void vi.useRealTimers());

test('a failed write or sign-in does not stop the next one, and an ended login signs nobody in', async () => {
  vi.useFakeTimers();
  const refuse = () => Promise.reject(new Error('refused'));
  const firebase = { isConfigured: true, updatePresence: vi.fn(refuse), signInWithToken: vi.fn(refuse) };
  const { dispatch } = setUpStore(provideEffects(PresenceEffects), { provide: FirebaseService, useValue: firebase });
  TestBed.inject(DeviceService).setDeviceId();

  dispatch(AuthInterceptorActions.refreshTokenSuccess({ basicAuth: loginWith('ended').auth }));
  dispatch(AuthenticationActions.setUserAuthInfo({ userAuthInfo: loginWith('first') }));
  dispatch(RealtimeApiActions.initialiseFirebaseSuccess());
  for (const token of ['one', 'two']) {
    dispatch(AuthInterceptorActions.refreshTokenSuccess({ basicAuth: loginWith(token).auth }));
    await vi.advanceTimersByTimeAsync(60_000);
  }
  dispatch(RealtimeApiActions.firebaseSignOut());
  await vi.advanceTimersByTimeAsync(120_000);

  expect(firebase.signInWithToken).toHaveBeenCalledTimes(2);
  expect(firebase.updatePresence).toHaveBeenCalledTimes(3);
});

test('a sign-in that the network has lost is made again, and one with a spent token waits for the next', async () => {
  vi.useFakeTimers();
  const spent = Object.assign(new Error('spent'), { code: 'auth/invalid-custom-token' });
  const signInWithToken = vi.fn(() => Promise.resolve());
  signInWithToken.mockRejectedValueOnce(new Error('lost')).mockRejectedValueOnce(spent);
  const updatePresence = vi.fn(() => Promise.resolve());
  const firebase = { isConfigured: true, updatePresence, signInWithToken, signOut: () => Promise.resolve() };
  const { dispatch } = setUpStore(provideEffects(PresenceEffects), { provide: FirebaseService, useValue: firebase });
  TestBed.inject(DeviceService).setDeviceId();
  dispatch(AuthenticationActions.setUserAuthInfo({ userAuthInfo: loginWith('first') }));
  dispatch(
    AuthenticationApiActions.refreshAuthenticatedPersonSuccess({ authenticatedPerson: {} as AuthenticatedPerson }),
  );
  dispatch(
    AppCoreApiActions.loadAppSettingsSuccess({
      appSettings: { privacy: 'public', mfa_security: 'hide' } as AppSettings,
    }),
  );
  dispatch(AppCoreActions.initialiseAppSuccess());

  await vi.advanceTimersByTimeAsync(600_000);
  expect([signInWithToken.mock.calls.length, updatePresence.mock.calls.length]).toEqual([2, 0]);
  dispatch(AuthInterceptorActions.refreshTokenSuccess({ basicAuth: loginWith('first').auth }));
  await vi.advanceTimersByTimeAsync(1000);
  expect([signInWithToken.mock.calls.length, updatePresence.mock.calls.length]).toEqual([3, 1]);
});
