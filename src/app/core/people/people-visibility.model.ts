type PersonPart =
  | 'picture'
  | 'app_picture'
  | 'title'
  | 'first_name'
  | 'last_name'
  | 'pronouns'
  | 'job_title'
  | 'company'
  | 'about'
  | 'website'
  | 'phone'
  | 'address'
  | 'location'
  | 'badge';

/** Which parts of a person the event shows. */
export type PeopleVisibility = Partial<Record<PersonPart, boolean>>;
