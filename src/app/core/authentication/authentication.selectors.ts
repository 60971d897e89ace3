import { createSelector } from '@ngrx/store';
import { AppCoreSelectors } from '../app-core/app-core.selectors';
import { accessRequirements } from './access-rules';
import { authenticationFeature } from './authentication.reducer';

const { selectAnonymousToken, selectAuthenticatedPerson, selectPasscodeTokens, selectUserAuthInfo } =
  authenticationFeature;

const selectRequirements = createSelector(
  AppCoreSelectors.selectAppInitialising,
  AppCoreSelectors.selectAppSettings,
  AppCoreSelectors.selectAppName,
  selectUserAuthInfo,
  selectPasscodeTokens,
  authenticationFeature.selectHasDismissedMfa,
  (initialising, settings, appName, userAuthInfo, passcodeTokens, hasDismissedMfa) =>
    accessRequirements(initialising ? undefined : settings, {
      userAuthInfo,
      hasDismissedMfa,
      hasPasscode: passcodeTokens[appName ?? ''] === true,
    }),
);

const selectHasAppAccess = createSelector(selectRequirements, (required) => !Object.values(required).some(Boolean));

export const AuthenticationSelectors = {
  ...authenticationFeature,
  selectAppIdentityProviders: authenticationFeature.selectProviders,
  /** Not the page that somebody else has asked for on this device. */
  selectOwnRedirectUrl: createSelector(
    authenticationFeature.selectRedirectUrl,
    authenticationFeature.selectAskedBy,
    selectUserAuthInfo,
    (url, askedBy, info) => (!askedBy || askedBy === info?.user.username ? url : undefined),
  ),
  selectUser: createSelector(selectUserAuthInfo, (info) => info?.user),
  selectIsAuthenticated: createSelector(selectUserAuthInfo, (info) => !!info),
  selectAnonymousTokenIfUnauthenticated: createSelector(selectUserAuthInfo, selectAnonymousToken, (info, token) =>
    info ? undefined : token,
  ),
  selectIsLoginRequired: createSelector(selectRequirements, ({ login }) => login),
  selectIsPasscodeRequired: createSelector(selectRequirements, ({ passcode }) => passcode),
  selectIsEmailVerificationRequired: createSelector(selectRequirements, ({ emailVerification }) => emailVerification),
  selectIsMfaRequired: createSelector(selectRequirements, ({ mfa }) => mfa),
  selectHasAppAccess,
  selectHasAppAccessAndAuthenticated: createSelector(
    selectHasAppAccess,
    selectAuthenticatedPerson,
    (hasAccess, person) => hasAccess && !!person,
  ),
};
