import { Directive, ElementRef, inject } from '@angular/core';
import { isComposing } from '@core/util/text/is-composing';

/** What a field that searches needs from a phone's keyboard, which would turn the surname "Eze" into a word. */
@Directive({
  selector: 'input[pvSearchField]',
  host: {
    type: 'search',
    autocomplete: 'off',
    autocorrect: 'off',
    spellcheck: 'false',
    enterkeyhint: 'search',
    '(keydown.enter)': 'onEnter($event)',
  },
})
export class SearchFieldDirective {
  private readonly field = inject<ElementRef<HTMLInputElement>>(ElementRef).nativeElement;

  /**
   * On a phone, the keyboard would stay over the results. On a computer, people type on, or go to them by the arrow
   * keys.
   */
  protected onEnter(key: Event): void {
    const isOnPhone = matchMedia('(pointer: coarse)').matches;
    if (isOnPhone && !isComposing(key as KeyboardEvent)) this.field.blur();
  }
}
