import type { EnvironmentProviders, Provider } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import type { Routes } from '@angular/router';
import { AuthenticationActions } from '@core/authentication/authentication.actions';
import { routerReducer } from '@ngrx/router-store';
import { provideStore, Store, STORE_FEATURES, type ActionReducer } from '@ngrx/store';
import { expect, test } from 'vitest';
import { appConfig } from '../app.config';
import { APP_ROUTES } from '../app.routes';
import { forgetLogin, SLICES_OUTLIVING_LOGIN } from './forget-login';

type Providers = readonly (Provider | EnvironmentProviders)[];
type State = Record<string, object>;

/** Returns only the providers that register a slice of the store. */
function slicesIn(providers: Providers): EnvironmentProviders[] {
  return providers.flatMap((provider: unknown): EnvironmentProviders[] => {
    if (Array.isArray(provider)) return slicesIn(provider as Providers);
    const inner = (provider as { ɵproviders?: Providers }).ɵproviders;
    if (!inner) return [];
    const isSlice = inner.some((part) => (part as { provide?: unknown }).provide === STORE_FEATURES);
    return isSlice ? [provider as EnvironmentProviders] : slicesIn(inner);
  });
}

async function slicesBelow(routes: Routes): Promise<EnvironmentProviders[]> {
  const slicesByRoute = routes.map(async ({ providers = [], children, loadChildren }) => {
    const childRoutes = children ?? ((await loadChildren?.()) as Routes | undefined) ?? [];
    return [...slicesIn(providers), ...(await slicesBelow(childRoutes))];
  });
  return (await Promise.all(slicesByRoute)).flat();
}

const fillSlices =
  (reducer: ActionReducer<State>): ActionReducer<State> =>
  (state, action) =>
    action.type === 'Fill' && state
      ? Object.fromEntries(Object.entries(state).map(([slice, sliceState]) => [slice, { ...sliceState, isFull: true }]))
      : reducer(state, action);

test('a logout empties all slices except those in SLICES_OUTLIVING_LOGIN', { timeout: 60_000 }, async () => {
  TestBed.configureTestingModule({
    providers: [
      provideStore({ router: routerReducer }, { metaReducers: [fillSlices, forgetLogin] }),
      slicesIn(appConfig.providers),
      await slicesBelow(APP_ROUTES),
    ],
  });
  const store = TestBed.inject<Store<State>>(Store);
  const state = store.selectSignal((slices) => slices);
  store.dispatch({ type: 'Fill' });
  const full = () => Object.keys(state()).filter((slice) => 'isFull' in (state()[slice] ?? {}));
  expect(full().length).toBeGreaterThan(40);

  store.dispatch(AuthenticationActions.logout());
  expect(full().sort()).toEqual(Object.keys(SLICES_OUTLIVING_LOGIN).sort());
});
