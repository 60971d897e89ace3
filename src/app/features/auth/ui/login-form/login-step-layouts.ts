import type { AppSettings } from '@core/app/app-settings.model';
import { LoginStep } from '../../data/login/login-step';

type LoginField =
  'passcode' | 'email' | 'password' | 'confirmPassword' | 'firstName' | 'lastName' | 'mfaCode' | 'mfaTrust';

/** What a step shows. The title, subtitle, paragraphs and submit label are translation keys. */
interface LoginStepLayout {
  title?: string;
  subtitle?: string;
  paragraphs?: string[];
  fields: LoginField[];
  offersLanguages?: boolean;
  submit?: string;
}

const LAYOUTS: Record<LoginStep, LoginStepLayout> = {
  [LoginStep.EnterPasscode]: {
    title: 'AUTHENTICATION_PASSCODE',
    subtitle: 'AUTHENTICATION_PASSCODE_REQUIRED',
    fields: ['passcode'],
    submit: 'AUTHENTICATION_CONFIRM_PASSWORD_RESET_DIALOG',
  },
  [LoginStep.CheckEmail]: {
    title: 'AUTHENTICATION_LOG_IN_REGISTER',
    fields: ['email'],
    offersLanguages: true,
    submit: 'AUTHENTICATION_CONFIRM_PASSWORD_RESET_DIALOG',
  },
  [LoginStep.Login]: {
    title: 'AUTHENTICATION_WELCOME',
    fields: ['email', 'password'],
    offersLanguages: true,
    submit: 'AUTHENTICATION_LOGIN',
  },
  [LoginStep.Register]: {
    title: 'AUTHENTICATION_REGISTER',
    fields: ['email', 'firstName', 'lastName', 'password', 'confirmPassword'],
    offersLanguages: true,
    submit: 'AUTHENTICATION_REGISTER',
  },
  [LoginStep.VerifyEmail]: {
    fields: ['email'],
    offersLanguages: true,
    submit: 'AUTHENTICATION_SEND_EMAIL_VERIFICATION',
  },
  [LoginStep.MfaPromptOptional]: {
    title: 'AUTHENTICATION_MFA_PROMPT_OPTIONAL',
    paragraphs: [
      'AUTHENTICATION_MFA_PROMPT_OPTIONAL_DESCRIPTION',
      'AUTHENTICATION_MFA_PROMPT_OPTIONAL_DESCRIPTION_HINT',
    ],
    fields: [],
    submit: 'AUTHENTICATION_MFA_ENABLE',
  },
  [LoginStep.MfaPromptEmail]: {
    title: 'AUTHENTICATION_MFA_PROMPT_EMAIL',
    paragraphs: ['AUTHENTICATION_MFA_PROMPT_EMAIL_DESCRIPTION', 'AUTHENTICATION_MFA_PROMPT_EMAIL_DESCRIPTION_HINT'],
    fields: [],
    submit: 'AUTHENTICATION_MFA_SEND_EMAIL',
  },
  [LoginStep.MfaSetup]: { fields: [], submit: 'AUTHENTICATION_NEXT' },
  [LoginStep.MfaCalibrate]: { fields: ['mfaCode'], submit: 'AUTHENTICATION_NEXT' },
  [LoginStep.MfaValidate]: { fields: ['mfaCode', 'mfaTrust'], submit: 'AUTHENTICATION_NEXT' },
  [LoginStep.MfaEmailValidate]: { fields: ['mfaCode', 'mfaTrust'], submit: 'AUTHENTICATION_NEXT' },
  [LoginStep.AccessDenied]: { fields: ['email'] },
  [LoginStep.Loading]: { fields: [] },
};

const EMAIL_CHECK_TEXTS: Record<AppSettings['privacy'], Partial<LoginStepLayout>> = {
  public: {},
  private: { subtitle: 'AUTHENTICATION_PRIVATE_HEADER' },
  secure: { title: 'AUTHENTICATION_LOG_IN', subtitle: 'AUTHENTICATION_SECURE_HEADER' },
};

export function layoutOf(step: LoginStep, privacy: AppSettings['privacy']): LoginStepLayout {
  return { ...LAYOUTS[step], ...(step === LoginStep.CheckEmail && EMAIL_CHECK_TEXTS[privacy]) };
}
