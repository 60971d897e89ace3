import { signal } from '@angular/core';
import { Subject } from 'rxjs';

/**
 * The text of a search field. Use it instead of `FormControl`, which would load Angular's forms code on every page with
 * a list.
 */
export class SearchControl {
  private readonly text = signal('');
  private readonly changes = new Subject<string>();

  readonly valueChanges = this.changes.asObservable();

  constructor(initialText = '') {
    this.text.set(initialText);
  }

  get value(): string {
    return this.text();
  }

  setValue(text: string): void {
    this.text.set(text);
    this.changes.next(text);
  }

  reset(): void {
    this.setValue('');
  }
}
