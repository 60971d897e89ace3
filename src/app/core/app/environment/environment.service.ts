import { InjectionToken } from '@angular/core';
import { environment } from '@environments/environment';
import type { Environment } from '@environments/environment.model';

type Settings = Readonly<Environment> & { readonly useV2Chat: boolean };

/** Reads each setting from `environment` on access, because the deployed configuration file may change it later. */
export const EnvironmentService = new InjectionToken('EnvironmentService', {
  factory: () => Object.create(environment, { useV2Chat: { get: () => environment.USE_V2_CHAT } }) as Settings,
});
