import { Directive, ElementRef, inject, input, linkedSignal } from '@angular/core';

/**
 * The `aria-label` of a button with a live count. While the button has the focus, the label changes only after a click,
 * because a screen reader reads out each change.
 */
@Directive({
  selector: 'button[pvStableLabel]',
  host: {
    '[attr.aria-label]': 'label()',
    '(click)': 'isPressed = true',
    '(blur)': 'label.set(pvStableLabel())',
  },
})
export class StableLabelDirective {
  private readonly button = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  readonly pvStableLabel = input.required<string>();

  protected isPressed = false;
  protected readonly label = linkedSignal<string, string>({
    source: this.pvStableLabel,
    computation: (newest, before) => {
      if (before && !this.isPressed && this.button.matches(':focus')) return before.value;
      this.isPressed = false;
      return newest;
    },
  });
}
