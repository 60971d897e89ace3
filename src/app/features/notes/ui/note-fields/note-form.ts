import { FormControl, FormGroup, Validators } from '@angular/forms';

export function buildNoteForm() {
  return new FormGroup({
    title: new FormControl('', { nonNullable: true, validators: Validators.required }),
    body: new FormControl('', { nonNullable: true }),
  });
}
