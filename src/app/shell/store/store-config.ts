import type { RootStoreConfig } from '@ngrx/store';
import { forgetLogin } from './forget-login';
import { keepStateOnError } from './keep-state-on-error';

export const STORE_CONFIG: RootStoreConfig<object> = {
  metaReducers: [keepStateOnError, forgetLogin],
  runtimeChecks: { strictStateSerializability: true },
};
