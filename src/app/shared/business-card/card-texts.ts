import type { BusinessCardDesign } from './business-card-design.model';
import type { CardPerson } from './card-person.model';

export function readableUrl(address: string): string {
  return address.replace(/^https?:\/\//, '');
}

function calculateNameFontSize({ length }: string): number {
  if (length <= 18) return 18;
  if (length <= 26) return 16;
  return length <= 32 ? 14 : 12;
}

/** Returns the text on a business card: the fields in `profileFields` that the person has filled in. */
export function cardTexts(person: CardPerson, profileFields: BusinessCardDesign['profile_fields']) {
  const field = (name: Exclude<keyof CardPerson, 'id'>) => (profileFields?.includes(name) && person[name]) || '';
  const name = [field('title'), field('first_name'), field('last_name')].filter(Boolean).join(' ');
  const pronouns = field('pronouns');
  return {
    name,
    nameFontSize: calculateNameFontSize(name),
    subtitles: [pronouns && `(${pronouns})`, field('job_title'), field('company')].filter(Boolean),
    details: [
      field('phone'),
      field('email'),
      readableUrl(field('website')),
      field('address'),
      field('location'),
    ].filter(Boolean),
  };
}
