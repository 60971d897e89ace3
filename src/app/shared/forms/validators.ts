import type { AbstractControl, ValidationErrors, ValidatorFn } from '@angular/forms';

function textOf({ value }: AbstractControl<unknown>): string {
  return typeof value === 'string' ? value : '';
}

/**
 * Unlike `Validators.pattern`, also rejects an empty field, so that the list of password rules shows all rules as
 * unmet.
 */
function mustMatch(pattern: RegExp, error: ValidationErrors): ValidatorFn {
  return (control) => (pattern.test(textOf(control)) ? null : error);
}

export const CustomValidators = {
  containsMixedCase: mustMatch(/^(?=.*[a-z])(?=.*[A-Z])/, { containsMixedCase: true }),
  containsNumber: mustMatch(/\d/, { containsNumber: true }),
  containsSpecialChar: mustMatch(/[$&+,:;=?@#|'<>.^*()%!-]/, { containsSpecialChar: true }),
  /**
   * The value of the error `whitespace` is "", which is falsy. So check whether the key `whitespace` exists, not its
   * value.
   */
  notWhitespaceValidator: (): ValidatorFn => mustMatch(/^$|\S/, { whitespace: '' }),
};
