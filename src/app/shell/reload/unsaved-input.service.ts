import { Service } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { fromEvent } from 'rxjs';

const FIELDS = 'textarea, input:not([type=search]), [contenteditable=true]';

/** Tells whether a visible field contains text that the user has typed. */
@Service()
export class UnsavedInputService {
  private readonly editedFields = new WeakSet<EventTarget>();

  constructor() {
    fromEvent(document, 'input', { capture: true })
      .pipe(takeUntilDestroyed())
      .subscribe(({ target }) => target && this.editedFields.add(target));
  }

  hasUnsavedInput(): boolean {
    const fields = Array.from(document.querySelectorAll<HTMLInputElement>(FIELDS));
    return fields.some(
      (field) => this.editedFields.has(field) && (field.isContentEditable ? field.textContent : field.value),
    );
  }
}
