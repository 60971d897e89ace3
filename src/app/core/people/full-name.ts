import type { PersonIdentity } from './person-inline.model';

/**
 * Returns the available parts of a name, for labels and messages. In a page, use `pv-person-name`, which hides the
 * parts that `PeopleVisibility` excludes.
 */
export function fullName(person: PersonIdentity | null | undefined): string {
  return [person?.first_name, person?.last_name].filter(Boolean).join(' ');
}

/**
 * Returns the string that a search by name looks through. Besides the full name, it contains the form "山田太郎", with
 * the family name first and no space.
 */
export function searchableName(person: PersonIdentity | null | undefined): string {
  const { first_name, last_name } = person ?? {};
  return `${fullName(person)} ${last_name ?? ''}${first_name ?? ''}`;
}
