import { FormArray, FormControl, Validators } from '@angular/forms';

const CODE_LENGTH = 6;

/** A one-time code, with a control for each character. */
export type CodeForm = FormArray<FormControl<string>>;

export function createCodeForm(): CodeForm {
  return new FormArray(
    Array.from(
      { length: CODE_LENGTH },
      () => new FormControl('', { nonNullable: true, validators: Validators.required }),
    ),
  );
}
