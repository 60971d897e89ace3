import { DOCUMENT, inject, Service } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { fromEvent } from 'rxjs';

const FIELDS = 'textarea, input:not([type=search]), [contenteditable=true]';

/** Knows whether a field on show holds what its user has typed. */
@Service()
export class TypedWordsService {
  private readonly document = inject(DOCUMENT);
  private readonly typedIn = new WeakSet<EventTarget>();

  constructor() {
    fromEvent(this.document, 'input', { capture: true })
      .pipe(takeUntilDestroyed())
      .subscribe(({ target }) => target && this.typedIn.add(target));
  }

  areOnShow(): boolean {
    const fields = Array.from(this.document.querySelectorAll<HTMLInputElement>(FIELDS));
    return fields.some(
      (field) => this.typedIn.has(field) && (field.isContentEditable ? field.textContent : field.value),
    );
  }
}
