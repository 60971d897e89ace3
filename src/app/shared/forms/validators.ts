import type { AbstractControl, ValidationErrors, ValidatorFn } from '@angular/forms';

function textOf({ value }: AbstractControl<unknown>): string {
  return typeof value === 'string' ? value : '';
}

/**
 * Unlike `Validators.pattern`, also fails on an empty field, so that a list of requirements shows them all as unmet.
 */
function mustMatch(pattern: RegExp, error: ValidationErrors): ValidatorFn {
  return (control) => (pattern.test(textOf(control)) ? null : error);
}

export const CustomValidators = {
  containsMixedCase: mustMatch(/^(?=.*[a-z])(?=.*[A-Z])/, { containsMixedCase: true }),
  containsNumber: mustMatch(/\d/, { containsNumber: true }),
  containsSpecialChar: mustMatch(/[$&+,:;=?@#|'<>.^*()%!-]/, { containsSpecialChar: true }),
  /** The error's value is "", which is falsy. To find the error, check whether its key exists. */
  notWhitespaceValidator: (): ValidatorFn => mustMatch(/^$|\S/, { whitespace: '' }),
};
