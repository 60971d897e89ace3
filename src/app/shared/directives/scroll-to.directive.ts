import { afterNextRender, DestroyRef, Directive, ElementRef, inject, input } from '@angular/core';

/** Brings its host into view once, shortly after it is first drawn. Later changes of the input do nothing. */
@Directive({ selector: '[pvScrollTo]' })
export class ScrollToDirective {
  readonly pvScrollTo = input(true, { transform: (value: boolean | '') => value !== false });

  constructor() {
    const host = inject<ElementRef<Element>>(ElementRef).nativeElement;
    const destroyRef = inject(DestroyRef);

    afterNextRender(() => {
      if (!this.pvScrollTo()) return;
      const behavior = matchMedia('(prefers-reduced-motion: reduce)').matches ? 'auto' : 'smooth';
      const timer = setTimeout(() => host.scrollIntoView({ behavior }), 100);
      destroyRef.onDestroy(() => clearTimeout(timer));
    });
  }
}
