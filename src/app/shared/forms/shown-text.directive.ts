import { Directive, ElementRef, inject, input, type OnChanges } from '@angular/core';
import { keepCaret } from '@core/interaction/keep-caret';

/** In place of `[value]`, where another device may change the text while somebody writes in it. */
@Directive({ selector: 'textarea[pvShownText]' })
export class ShownTextDirective implements OnChanges {
  readonly pvShownText = input.required<string>();
  private readonly area = inject<ElementRef<HTMLTextAreaElement>>(ElementRef).nativeElement;

  ngOnChanges(): void {
    keepCaret(() => (this.area.value = this.pvShownText()));
  }
}
