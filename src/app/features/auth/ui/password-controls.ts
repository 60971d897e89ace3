import { FormControl, Validators, type ValidatorFn } from '@angular/forms';
import { CustomValidators } from '@shared/forms/validators';

export const PASSWORD_VALIDATION_MESSAGES = {
  password: { minlength: 'AUTHENTICATION_PASSWORD_MIN_LENGTH' },
  confirmPassword: { compare: 'AUTHENTICATION_PASSWORDS_NOT_MATCH' },
};

const PASSWORD_RULES = [
  Validators.required,
  Validators.minLength(8),
  CustomValidators.containsNumber,
  CustomValidators.containsSpecialChar,
  CustomValidators.containsMixedCase,
];

/** Creates controls for a password and its confirmation. The two values are compared whenever one of them changes. */
export function createPasswordControls() {
  const password = new FormControl('', { nonNullable: true, validators: PASSWORD_RULES });
  const matches: ValidatorFn = ({ value }) => (value === password.value ? null : { compare: true });
  const confirmPassword = new FormControl('', { nonNullable: true, validators: [Validators.required, matches] });
  password.valueChanges.subscribe(() => confirmPassword.updateValueAndValidity());
  return { password, confirmPassword };
}
