import { signal } from '@angular/core';
import { Subject } from 'rxjs';

/**
 * The text of a search field. Replaces `FormControl`, which would add all of Angular's forms code to the first download
 * of every list.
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
