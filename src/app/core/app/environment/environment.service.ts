import { InjectionToken } from '@angular/core';
import { environment } from '@environments/environment';
import type { Environment } from '@environments/environment.model';

type Settings = Readonly<Environment> & { readonly useV2Chat: boolean };

/** Reads the environment at the moment of the call, so that it follows the deployed configuration. */
export const EnvironmentService = new InjectionToken('EnvironmentService', {
  factory: () => Object.create(environment, { useV2Chat: { get: () => environment.USE_V2_CHAT } }) as Settings,
});
