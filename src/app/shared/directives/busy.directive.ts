import { Directive, ElementRef, inject, input } from '@angular/core';

/**
 * For a button whose work may take long. Meanwhile a ring turns in place of its label, and it takes no other tap. A
 * really disabled button would drop the keyboard's focus.
 */
@Directive({
  selector: '[pvBusy]',
  host: { '[class.pv-busy]': 'pvBusy()', '[attr.aria-busy]': 'pvBusy()' },
})
export class BusyDirective {
  readonly pvBusy = input.required<boolean>();

  constructor() {
    const { nativeElement: button } = inject<ElementRef<HTMLElement>>(ElementRef);
    // Ahead of whatever else listens to the button.
    button.addEventListener('click', (tap) => this.ignoreWhileBusy(tap), { capture: true });
  }

  private ignoreWhileBusy(tap: Event): void {
    if (!this.pvBusy()) return;
    tap.preventDefault();
    tap.stopImmediatePropagation();
  }
}
