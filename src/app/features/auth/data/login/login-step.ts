/** The steps of the login page. Event style sheets may target the values as class names. */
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
