/** What the login page asks for. The values also appear in class names that an event's style sheet may target. */
export enum LoginStep {
  Register = 'register',
  VerifyEmail = 'verifyEmail',
  EnterPasscode = 'enterPasscode',
  CheckEmail = 'checkEmail',
  Login = 'login',
  MfaPromptOptional = 'mfaPromptOptional',
  MfaPromptEmail = 'mfaPromptEmail',
  MfaSetup = 'mfaSetup',
  MfaValidate = 'mfaValidate',
  MfaCalibrate = 'mfaCalibrate',
  MfaEmailValidate = 'mfaEmailValidate',
  AccessDenied = 'accessDenied',
  Loading = 'loading',
}
