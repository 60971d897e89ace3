import type { EnvironmentProviders, Provider } from '@angular/core';

/** What each feature plugs into the frame at start. Sorted, an entry a line. */
// prettier-ignore
export const FEATURE_PROVIDERS: (Provider | EnvironmentProviders)[] = [
];
