import type { PersonIdentity } from '@core/people/person-inline.model';

/** Returns the parameters of translated texts that contain a person's name. */
export function nameParams({ first_name, last_name }: PersonIdentity) {
  return { firstName: first_name ?? '', lastName: last_name ?? '' };
}
