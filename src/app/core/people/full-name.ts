import type { PersonIdentity } from './person-inline.model';

/**
 * As much of a name as there is, for a label or a text. On the screen, `pv-person-name` keeps to what the event shows.
 */
export function fullName(person: PersonIdentity | null | undefined): string {
  return [person?.first_name, person?.last_name].filter(Boolean).join(' ');
}

/** A name as people search for it: also as "山田太郎", with the family name first and no blank. */
export function searchableName(person: PersonIdentity | null | undefined): string {
  const { first_name, last_name } = person ?? {};
  return `${fullName(person)} ${last_name ?? ''}${first_name ?? ''}`;
}
