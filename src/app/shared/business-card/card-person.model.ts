import type { PersonInline } from '@core/people/person-inline.model';

/** The fields of a person that a business card can show. */
export interface CardPerson extends PersonInline {
  phone?: string | null;
  email?: string | null;
  website?: string | null;
  address?: string | null;
  location?: string | null;
}
