import { Directive, effect, ElementRef, inject, input } from '@angular/core';

/** Briefly enlarges its host when the number increases, and shrinks it when the number decreases. */
@Directive({ selector: '[pvPulseOnChange]' })
export class PulseOnChangeDirective {
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private previous?: number;

  readonly pvPulseOnChange = input.required<number>();

  constructor() {
    effect(() => {
      const count = this.pvPulseOnChange();
      const previous = this.previous;
      this.previous = count;
      if (previous === undefined || count <= 0 || matchMedia('(prefers-reduced-motion: reduce)').matches) return;
      this.host.animate({ scale: [1, count > previous ? 1.5 : 0.5, 1], easing: 'ease' }, 500);
    });
  }
}
