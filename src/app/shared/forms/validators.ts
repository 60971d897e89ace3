import type { AbstractControl, ValidationErrors, ValidatorFn } from '@angular/forms';

function textOf({ value }: AbstractControl<unknown>): string {
  return typeof value === 'string' ? value : '';
}

/** Unlike the standard validators, these fail on an empty field too: a list of requirements ticks them off. */
function mustMatch(pattern: RegExp, error: ValidationErrors): ValidatorFn {
  return (control) => (pattern.test(textOf(control)) ? null : error);
}

export const CustomValidators = {
  containsMixedCase: mustMatch(/^(?=.*[a-z])(?=.*[A-Z])/, { containsMixedCase: true }),
  containsNumber: mustMatch(/\d/, { containsNumber: true }),
  containsSpecialChar: mustMatch(/[$&+,:;=?@#|'<>.^*()%!-]/, { containsSpecialChar: true }),
  /** The error's value is empty text: test for the presence of the key. */
  notWhitespaceValidator: (): ValidatorFn => mustMatch(/^$|\S/, { whitespace: '' }),
};
