import { Directive, ElementRef, inject, input, type OnChanges } from '@angular/core';
import { keepCaret } from '@core/interaction/keep-caret';

/** Use instead of `[value]` if another device may change the text while the user types. Keeps the caret in place. */
@Directive({ selector: 'textarea[pvLiveValue]' })
export class LiveValueDirective implements OnChanges {
  readonly pvLiveValue = input.required<string>();
  private readonly area = inject<ElementRef<HTMLTextAreaElement>>(ElementRef).nativeElement;

  ngOnChanges(): void {
    keepCaret(() => (this.area.value = this.pvLiveValue()));
  }
}
