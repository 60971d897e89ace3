import type { PersonIdentity } from '@core/people/person-inline.model';

/** The parameters of texts that name a person. */
export function nameParams({ first_name, last_name }: PersonIdentity) {
  return { firstName: first_name ?? '', lastName: last_name ?? '' };
}
