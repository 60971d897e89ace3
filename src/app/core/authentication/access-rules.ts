import { AppModel } from '@core/api/models/api-models';
import type { AppSettings } from '@core/app/app-settings.model';
import type { UserAuthInfo } from './authentication.model';

export type AccessSettings = Pick<AppSettings, 'privacy' | 'toggle_passcode' | 'email_validation' | 'mfa_security'>;

export interface Visitor {
  userAuthInfo?: UserAuthInfo;
  hasPasscode?: boolean;
  hasDismissedMfa?: boolean;
}

/**
 * Returns the steps that a visitor must complete to get access. Returns all steps until the event's settings have
 * loaded.
 */
export function accessRequirements(settings: AccessSettings | undefined, visitor: Visitor) {
  if (!settings) return { login: true, passcode: true, emailVerification: true, mfa: true };
  const { userAuthInfo, hasPasscode } = visitor;
  const login = settings.privacy !== AppModel.PrivacyEnum.Public && !userAuthInfo;
  return {
    login,
    passcode: settings.toggle_passcode && !hasPasscode,
    emailVerification: settings.email_validation && !!userAuthInfo && !userAuthInfo.user.valid_email,
    mfa: login || needsMfa(settings, visitor),
  };
}

function needsMfa({ mfa_security }: AccessSettings, { userAuthInfo, hasDismissedMfa }: Visitor): boolean {
  if (!userAuthInfo) return false;
  if (userAuthInfo.meta.mfa_required) return true;
  const { Authenticator, Password } = AppModel.MfaSecurityEnum;
  const isOffered = mfa_security === Authenticator || mfa_security === Password;
  return isOffered && !userAuthInfo.meta.has_mfa_device && !hasDismissedMfa;
}
