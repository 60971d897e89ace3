import { AppCoreSelectors } from '@core/app/app-core.selectors';
import { createSelector } from '@ngrx/store';
import { accessRequirements } from './access-rules';
import { authenticationFeature } from './authentication.reducer';

const { selectAnonymousToken, selectAuthenticatedPerson, selectPasscodeTokens, selectUserAuthInfo } =
  authenticationFeature;

const selectAccessSettings = createSelector(
  AppCoreSelectors.selectAppInitialising,
  AppCoreSelectors.selectAppSettings,
  (initialising, settings) => (initialising ? undefined : settings),
);

const selectHasPasscode = createSelector(
  AppCoreSelectors.selectAppName,
  selectPasscodeTokens,
  (appName, tokens) => tokens[appName ?? ''] === true,
);

const selectRequirements = createSelector(
  selectAccessSettings,
  selectHasPasscode,
  selectUserAuthInfo,
  authenticationFeature.selectHasDismissedMfa,
  (settings, hasPasscode, userAuthInfo, hasDismissedMfa) =>
    accessRequirements(settings, { hasPasscode, userAuthInfo, hasDismissedMfa }),
);

const isMet = (requirements: ReturnType<typeof accessRequirements>) => !Object.values(requirements).some(Boolean);

const selectHasAppAccess = createSelector(selectRequirements, isMet);

export const AuthenticationSelectors = {
  ...authenticationFeature,
  selectAppIdentityProviders: authenticationFeature.selectProviders,
  /** The URL to open after the login, unless another user of this device requested it. */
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
  /** Whether the event is accessible without a login. */
  selectIsOpenToVisitors: createSelector(selectAccessSettings, selectHasPasscode, (settings, hasPasscode) =>
    isMet(accessRequirements(settings, { hasPasscode })),
  ),
  selectHasAppAccessAndAuthenticated: createSelector(
    selectHasAppAccess,
    selectAuthenticatedPerson,
    (hasAccess, person) => hasAccess && !!person,
  ),
};
