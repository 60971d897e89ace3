import { Directive, ElementRef, inject, input, linkedSignal } from '@angular/core';

/**
 * Names a button that counts what others do, too. A screen reader reads each new name of the button with the focus. So
 * that keeps its name until its user presses it, which may change the name once, or moves on.
 */
@Directive({
  selector: 'button[pvOwnLabel]',
  host: {
    '[attr.aria-label]': 'label()',
    '(click)': 'isPressed = true',
    '(blur)': 'label.set(pvOwnLabel())',
  },
})
export class OwnLabelDirective {
  private readonly button = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  readonly pvOwnLabel = input.required<string>();

  protected isPressed = false;
  protected readonly label = linkedSignal<string, string>({
    source: this.pvOwnLabel,
    computation: (newest, before) => {
      if (before && !this.isPressed && this.button.matches(':focus')) return before.value;
      this.isPressed = false;
      return newest;
    },
  });
}
