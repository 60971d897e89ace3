import type { SocialInfo } from '@core/api/models/social-info.model';
import { AuthenticationSelectors } from '@core/authentication/authentication.selectors';
import { UserProfileApiActions } from '@features/account/data/profile/user-profile.actions';
import { createFeature, createReducer, createSelector, on } from '@ngrx/store';
import type { BusinessCardDesign } from '@shared/business-card/business-card-design.model';
import { BusinessCardsActions, UserBusinessCardsEditPageActions } from './business-cards.actions';

interface BusinessCardsState {
  design: BusinessCardDesign | null;
  socialInfo: SocialInfo[] | null;
  /** Whether the latest request for the design failed. */
  designFailed: boolean;
  eventBackground: string | null;
}

const initialState: BusinessCardsState = { design: null, socialInfo: null, designFailed: false, eventBackground: null };

export const businessCardsFeature = createFeature({
  name: 'businessCards',
  reducer: createReducer(
    initialState,
    on(BusinessCardsActions.getMyCardDesign, (state) => ({ ...state, designFailed: false })),
    on(BusinessCardsActions.getMyCardDesignSuccess, (state, { design }) => ({ ...state, design })),
    on(BusinessCardsActions.getMyCardDesignFailure, (state) => ({ ...state, designFailed: true })),
    on(BusinessCardsActions.getSocialInfoSuccess, (state, { socialInfo }) => ({ ...state, socialInfo })),
    // Removes the social media links after each save of the profile, so that they are reloaded. Even a failed save may
    // have changed some of them.
    on(UserProfileApiActions.updateProfileSuccess, UserProfileApiActions.updateProfileFailure, (state) => ({
      ...state,
      socialInfo: null,
    })),
    on(UserBusinessCardsEditPageActions.getAppBusinessCardSettingsSuccess, (state, { settings }) => ({
      ...state,
      eventBackground: settings.custom_app_background,
    })),
  ),
  extraSelectors: ({ selectDesign, selectSocialInfo }) => ({
    selectMyCard: createSelector(
      selectDesign,
      selectSocialInfo,
      AuthenticationSelectors.selectAuthenticatedPerson,
      (design, links, profile) =>
        design && links && profile
          ? { design, profile, social: links.filter((link) => !link.profile || link.profile === profile.id) }
          : undefined,
    ),
  }),
});
