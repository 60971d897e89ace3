import type { AuthenticatedPerson } from '@core/authentication/authentication.model';
import type { PeopleVisibility } from '@core/people/people-visibility.model';

export interface ProfileProgress {
  /** In percent, rounded down to an integer. */
  progress: number;
  message: string;
  /** The label of the first field that is still empty. */
  nextStep?: string;
}

const PROFILE_PROGRESS_FIELDS = [
  { field: 'app_picture', label: 'USER_PROFILE_PROFILE_IMAGE' },
  { field: 'title', label: 'USER_PROFILE_TITLE' },
  { field: 'first_name', label: 'USER_PROFILE_FIRST_NAME' },
  { field: 'last_name', label: 'USER_PROFILE_LAST_NAME' },
  { field: 'job_title', label: 'USER_PROFILE_JOB_TITLE' },
  { field: 'company', label: 'USER_PROFILE_COMPANY' },
  { field: 'about', label: 'USER_PROFILE_ABOUT' },
  { field: 'website', label: 'USER_PROFILE_WEBSITE' },
  { field: 'phone', label: 'USER_PROFILE_PHONE_NUMBER' },
  { field: 'address', label: 'USER_PROFILE_ADDRESS' },
  { field: 'location', label: 'USER_PROFILE_LOCATION' },
] as const;

/** A field that the event hides counts as filled in, because nobody would see its value. */
export function getProfileProgress(
  person: Partial<AuthenticatedPerson>,
  visibility: PeopleVisibility = {},
): ProfileProgress {
  const missing = PROFILE_PROGRESS_FIELDS.filter(({ field }) => {
    const isHidden = visibility[field] === false || (field === 'app_picture' && visibility.picture === false);
    return !isHidden && !person[field];
  });
  const { length } = PROFILE_PROGRESS_FIELDS;
  const progress = Math.floor((100 * (length - missing.length)) / length);
  return { progress, message: getMessage(progress), nextStep: missing[0]?.label };
}

function getMessage(progress: number): string {
  if (progress === 100) return 'USER_PROFILE_PROGRESS_MESSAGE_4';
  if (progress > 75) return 'USER_PROFILE_PROGRESS_MESSAGE_3';
  return progress > 40 ? 'USER_PROFILE_PROGRESS_MESSAGE_2' : 'USER_PROFILE_PROGRESS_MESSAGE_1';
}
