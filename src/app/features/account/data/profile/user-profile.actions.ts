import type { SocialInfo } from '@core/api/models/social-info.model';
import { createActionGroup, emptyProps, props } from '@ngrx/store';
import type { DisplayedEntry } from './displayed-fields';

/** The parts of a profile that are not in the person record. */
export interface ProfileLists {
  customFields: readonly DisplayedEntry[];
  socialInfo: readonly SocialInfo[];
}

export const UserProfilePageActions = createActionGroup({
  source: 'User Profile Page',
  events: {
    'Enter Page': emptyProps(),
    'Leave Page': emptyProps(),
    'Update Profile': emptyProps(),
  },
});

export const UserProfileApiActions = createActionGroup({
  source: 'User Profile Api',
  events: {
    'Get User Profile Page Data Success': props<ProfileLists>(),
    'Get User Profile Page Data Failure': props<{ error: unknown }>(),
    'Update Profile Success': props<ProfileLists>(),
    /** `stored` contains the server's current lists, if they could be fetched after the failure. */
    'Update Profile Failure': props<{ error: unknown; stored?: ProfileLists }>(),
    'Upload Image Success': emptyProps(),
  },
});
