import { Directive, ElementRef, inject } from '@angular/core';

/** Makes an element that can't be a `<button>` behave like one: it is focusable, and Enter and Space click it. */
@Directive({
  selector: '[pvPressable]',
  host: { role: 'button', tabindex: '0', '(keydown.enter)': 'press($event)', '(keydown.space)': 'press($event)' },
})
export class PressableDirective {
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  protected press(event: Event): void {
    if (event.target !== this.host) return;
    event.preventDefault();
    this.host.click();
  }
}
