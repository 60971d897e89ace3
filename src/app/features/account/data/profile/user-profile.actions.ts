import type { SocialInfo } from '@core/models/social-info.model';
import { createActionGroup, emptyProps, props } from '@ngrx/store';
import type { DisplayedEntry } from './displayed-fields';
import type { ProfileChanges } from './profile-changes';

/** The parts of a profile that are not in the person record. */
export interface ProfileLists {
  customFields: DisplayedEntry[];
  socialInfo: SocialInfo[];
}

export const UserProfilePageActions = createActionGroup({
  source: 'User Profile Page',
  events: {
    'Enter Page': emptyProps(),
    'Leave Page': emptyProps(),
    'Update Profile': props<ProfileChanges>(),
  },
});

export const UserProfileApiActions = createActionGroup({
  source: 'User Profile Api',
  events: {
    'Get User Profile Page Data Success': props<ProfileLists>(),
    'Get User Profile Page Data Failure': props<{ error: unknown }>(),
    'Update Profile Success': props<ProfileLists>(),
    /** `stored` is what the server holds after a save that failed in part: the next try starts from there. */
    'Update Profile Failure': props<{ error: unknown; stored?: ProfileLists }>(),
    'Upload Image Success': emptyProps(),
  },
});
