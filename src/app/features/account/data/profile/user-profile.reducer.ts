import type { LoadStatus } from '@core/data/loading/load-status';
import { createFeature, createReducer, on } from '@ngrx/store';
import { UserProfileApiActions, UserProfilePageActions, type ProfileLists } from './user-profile.actions';

interface UserProfileState extends ProfileLists {
  status: LoadStatus;
}

const initialState: UserProfileState = {
  customFields: [],
  socialInfo: [],
  status: 'loading',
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
    on(UserProfileApiActions.updateProfileSuccess, (state, { customFields, socialInfo }) => ({
      ...state,
      customFields,
      socialInfo,
    })),
    on(UserProfileApiActions.updateProfileFailure, (state, { stored }) => ({ ...state, ...stored })),
  ),
});
