import { provideHttpClient, withInterceptors } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import type { EnvironmentProviders, Provider } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { AppCoreActions } from '@core/app/app-core.actions';
import { appCoreFeature } from '@core/app/app-core.reducer';
import { authenticationFeature } from '@core/authentication/authentication.reducer';
import { notificationsFeature } from '@core/overlays/notifications/notifications.reducer';
import { provideEffects } from '@ngrx/effects';
import { provideState, provideStore, Store, type Action } from '@ngrx/store';
import { provideTranslateService } from '@ngx-translate/core';
import { finishWritesInterceptor } from '@shell/http/finish-writes.interceptor';
import { STORE_CONFIG } from '@shell/store/store-config';

/**
 * The real store with the event "demo" open, and a backend that the test answers. Give it the feature's
 * `provideState` and `provideEffects`. A request is named by any part of its address, query included.
 */
export function setUpStore(...providers: (Provider | EnvironmentProviders)[]) {
  TestBed.configureTestingModule({
    providers: [
      provideHttpClient(withInterceptors([finishWritesInterceptor])),
      provideHttpClientTesting(),
      provideTranslateService(),
      provideStore({}, STORE_CONFIG),
      provideState(appCoreFeature),
      provideState(authenticationFeature),
      provideState(notificationsFeature),
      provideEffects(),
      providers,
    ],
  });
  const store = TestBed.inject(Store);
  const http = TestBed.inject(HttpTestingController);
  store.dispatch(AppCoreActions.setAppName({ appName: 'demo' }));

  /** Takes the open requests to an address; those that the app has abandoned do not count. */
  const requests = (address: string) =>
    http.match(({ urlWithParams }) => urlWithParams.includes(address)).filter(({ cancelled }) => !cancelled);

  const request = (address: string) => {
    const [first, ...others] = requests(address);
    if (first && others.length === 0) return first;
    throw new Error(`Expected one open request to ${address}, found ${first ? others.length + 1 : 0}.`);
  };

  const read = <Value>(selector: (state: object) => Value) => store.selectSignal(selector)();

  return {
    dispatch: (action: Action) => store.dispatch(action),
    read,
    request,
    requests,
    respond: (address: string, body: object | null = {}) => request(address).flush(body),
    respondWithError: (address: string, status = 500, body: object = {}) =>
      request(address).flush(body, { status, statusText: 'Refused' }),
    /** The message of each toast and card shown so far. */
    toasts: () => read(notificationsFeature.selectAll).map(({ message }) => message),
  };
}
