import { Directive, effect, ElementRef, inject, input } from '@angular/core';

/** Sets style properties on its host. Unlike a style binding, it leaves those that a later value no longer holds. */
@Directive({ selector: '[pvCssProps]' })
export class CssPropsDirective {
  readonly pvCssProps = input<Record<string, string | null | undefined> | null>();

  constructor() {
    const { style } = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    effect(() => {
      for (const [name, value] of Object.entries(this.pvCssProps() ?? {})) style.setProperty(name, value ?? null);
    });
  }
}
