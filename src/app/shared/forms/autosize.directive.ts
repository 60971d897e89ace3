import { afterEveryRender, Directive, ElementRef, inject } from '@angular/core';
import { COMPOSITION_BUFFER_MODE } from '@angular/forms';

/**
 * Makes a text area grow with its text. The text area must be the only child of an element with the mixin
 * `forms.autosize`.
 */
@Directive({
  selector: 'textarea[pvAutosize]',
  // Updates the form control during IME composition too, because the user may send the text before the composition
  // ends.
  providers: [{ provide: COMPOSITION_BUFFER_MODE, useValue: false }],
})
export class AutosizeDirective {
  private readonly area = inject<ElementRef<HTMLTextAreaElement>>(ElementRef).nativeElement;

  constructor() {
    afterEveryRender({ write: () => this.copyText() });
  }

  private copyText(): void {
    const { parentElement: box, value } = this.area;
    if (box && box.dataset['text'] !== value) box.dataset['text'] = value;
  }
}
