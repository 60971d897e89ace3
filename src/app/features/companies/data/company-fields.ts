import type { Company, CompanyFieldVisibility } from './company.model';

const GUARDED_FIELDS = [
  'company_name',
  'about',
  'location',
  'address',
  'phone_number',
  'email',
  'website',
  'representatives',
  'groups',
] as const;

/** The fields that an event may hide, each present only if it is to be shown. */
export type ShownFields = Partial<Pick<Company, (typeof GUARDED_FIELDS)[number]>>;

/** A field is shown when the event's flag for it is on and it holds something. */
export function shownFields(
  company: Partial<Record<keyof ShownFields, { length: number } | null>>,
  visibility: CompanyFieldVisibility = {},
): ShownFields {
  return Object.fromEntries(
    GUARDED_FIELDS.filter((field) => visibility[field] === true && company[field]?.length).map((field) => [
      field,
      company[field],
    ]),
  );
}
