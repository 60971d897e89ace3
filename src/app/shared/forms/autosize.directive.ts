import { afterEveryRender, Directive, ElementRef, inject } from '@angular/core';
import { COMPOSITION_BUFFER_MODE } from '@angular/forms';

/** On a text area that is alone in a box with the style `forms.autosize`: the box grows with the text. */
@Directive({
  selector: 'textarea[pvAutosize]',
  // Its control follows each word that an input method is still composing, as somebody may send before it is done.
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
