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

/** The `GUARDED_FIELDS` that the event shows and that aren't empty. */
export type ShownFields = Partial<Pick<Company, (typeof GUARDED_FIELDS)[number]>>;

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
