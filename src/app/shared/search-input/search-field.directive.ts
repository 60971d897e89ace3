import { Directive, ElementRef, inject } from '@angular/core';
import { isComposing } from '@core/util/text/is-composing';

/** Sets up a phone's keyboard for search. Autocorrection is off, because it would change names such as "Eze". */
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
   * On a phone, closes the keyboard, which would cover the results. On a computer, the field keeps the focus, because
   * users might continue typing or use the arrow keys.
   */
  protected onEnter(key: Event): void {
    const isOnPhone = matchMedia('(pointer: coarse)').matches;
    if (isOnPhone && !isComposing(key as KeyboardEvent)) this.field.blur();
  }
}
