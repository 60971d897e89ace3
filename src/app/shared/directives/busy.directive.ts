import { Directive, ElementRef, inject, input } from '@angular/core';

/**
 * Set while a button's action is pending. Replaces the label with a spinner, and ignores clicks. The button isn't
 * disabled, because it would then lose the keyboard focus.
 */
@Directive({
  selector: '[pvBusy]',
  host: { '[class.pv-busy]': 'pvBusy()', '[attr.aria-busy]': 'pvBusy()' },
})
export class BusyDirective {
  readonly pvBusy = input.required<boolean>();

  constructor() {
    const { nativeElement: button } = inject<ElementRef<HTMLElement>>(ElementRef);
    // Listens in the capture phase, to run before the button's other listeners.
    button.addEventListener('click', (click) => this.ignoreWhileBusy(click), { capture: true });
  }

  private ignoreWhileBusy(click: Event): void {
    if (!this.pvBusy()) return;
    click.preventDefault();
    click.stopImmediatePropagation();
  }
}
