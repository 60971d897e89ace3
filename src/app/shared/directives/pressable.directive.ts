import { Directive, ElementRef, inject } from '@angular/core';

/** Makes a button of an element that cannot be a real one: it takes the focus, and Enter and Space click it. */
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
