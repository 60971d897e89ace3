import type { EnvironmentProviders, Provider } from '@angular/core';
import { provideAgenda } from '@features/agenda/agenda.providers';
import { providePeople } from '@features/people/people.providers';

/** What each feature plugs into the frame at start. Sorted, an entry a line. */
// prettier-ignore
export const FEATURE_PROVIDERS: (Provider | EnvironmentProviders)[] = [
  provideAgenda(),
  providePeople(),
];
