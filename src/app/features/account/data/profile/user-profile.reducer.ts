import type { LoadStatus } from '@core/loading/load-status';
import { createFeature, createReducer, on } from '@ngrx/store';
import { UserProfileApiActions, UserProfilePageActions, type ProfileLists } from './user-profile.actions';

interface UserProfileState extends ProfileLists {
  status: LoadStatus;
  submitting: boolean;
  /** Some of what the form shows has not reached the server. */
  saveFailed: boolean;
}

const initialState: UserProfileState = {
  customFields: [],
  socialInfo: [],
  status: 'loading',
  submitting: false,
  saveFailed: false,
};

export const userProfileFeature = createFeature({
  name: 'userProfile',
  reducer: createReducer(
    initialState,
    on(UserProfilePageActions.enterPage, () => initialState),
    on(
      UserProfileApiActions.getUserProfilePageDataSuccess,
      (state, { customFields, socialInfo }): UserProfileState => ({
        ...state,
        customFields,
        socialInfo,
        status: 'loaded',
      }),
    ),
    on(UserProfileApiActions.getUserProfilePageDataFailure, (state): UserProfileState => ({
      ...state,
      status: 'failed',
    })),
    on(UserProfilePageActions.updateProfile, (state) => ({ ...state, submitting: true, saveFailed: false })),
    on(UserProfileApiActions.updateProfileSuccess, (state, { customFields, socialInfo }) => ({
      ...state,
      customFields,
      socialInfo,
      submitting: false,
    })),
    on(UserProfileApiActions.updateProfileFailure, (state, { stored }) => ({
      ...state,
      ...stored,
      submitting: false,
      saveFailed: state.submitting,
    })),
  ),
});
