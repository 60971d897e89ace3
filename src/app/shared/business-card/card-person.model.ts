import type { PersonInline } from '@core/people/person-inline.model';

/** Whatever of a person a card can print. */
export interface CardPerson extends PersonInline {
  phone?: string | null;
  email?: string | null;
  website?: string | null;
  address?: string | null;
  location?: string | null;
}
