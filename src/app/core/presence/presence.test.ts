import { TestBed } from '@angular/core/testing';
import { provideEffects } from '@ngrx/effects';
import { loginWith } from '@testing/logins';
import { setUpStore } from '@testing/store-test-bed';
import { afterEach, expect, test, vi } from 'vitest';
import { AuthInterceptorActions } from '../authentication/auth-interceptor.actions';
import { AuthenticationActions } from '../authentication/authentication.actions';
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
