import type { RootStoreConfig } from '@ngrx/store';
import { forgetLogin } from './forget-login';

export const STORE_CONFIG: RootStoreConfig<object> = {
  metaReducers: [forgetLogin],
  runtimeChecks: { strictStateSerializability: true },
};
