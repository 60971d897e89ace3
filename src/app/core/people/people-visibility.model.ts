type ProfileField =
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

/** Which profile fields the event shows. */
export type PeopleVisibility = Partial<Record<ProfileField, boolean>>;
