import type { PersonIdentity } from '@core/people/person-inline.model';

/** Returns the person's name as parameters for a translation. */
export function nameParams({ first_name, last_name }: PersonIdentity) {
  return { firstName: first_name ?? '', lastName: last_name ?? '' };
}
