import { afterNextRender, DestroyRef, Directive, ElementRef, inject, input } from '@angular/core';
import { gentleScrollBehavior } from './scroll-behavior';

/** Brings its host into view once, shortly after it is first drawn. Later changes of the input do nothing. */
@Directive({ selector: '[pvScrollTo]' })
export class ScrollToDirective {
  readonly pvScrollTo = input(true, { transform: (value: boolean | '') => value !== false });

  constructor() {
    const host = inject<ElementRef<Element>>(ElementRef).nativeElement;
    const destroyRef = inject(DestroyRef);

    afterNextRender(() => {
      if (!this.pvScrollTo()) return;
      const timer = setTimeout(() => host.scrollIntoView({ behavior: gentleScrollBehavior() }), 100);
      destroyRef.onDestroy(() => clearTimeout(timer));
    });
  }
}
