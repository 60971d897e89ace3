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
 * Sets up the real store with the open event "demo", and a mock backend. Pass the feature's `provideState` and
 * `provideEffects`. Returned functions such as `respond` find a request by any part of its URL, including the query.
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

  /** Returns the pending requests to a URL, except cancelled ones. The next call doesn't return them again. */
  const requests = (url: string) =>
    http.match(({ urlWithParams }) => urlWithParams.includes(url)).filter(({ cancelled }) => !cancelled);

  const request = (url: string) => {
    const [first, ...others] = requests(url);
    if (first && others.length === 0) return first;
    throw new Error(`Expected one open request to ${url}, found ${first ? others.length + 1 : 0}.`);
  };

  const read = <Value>(selector: (state: object) => Value) => store.selectSignal(selector)();

  return {
    dispatch: (action: Action) => store.dispatch(action),
    read,
    request,
    requests,
    respond: (url: string, body: object | null = {}) => request(url).flush(body),
    respondWithError: (url: string, status = 500, body: object = {}) =>
      request(url).flush(body, { status, statusText: 'Refused' }),
    /** The messages of all toasts and notification cards in the store. */
    toasts: () => read(notificationsFeature.selectAll).map(({ message }) => message),
  };
}
