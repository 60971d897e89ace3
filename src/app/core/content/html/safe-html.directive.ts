import { Directive, effect, ElementRef, inject, input } from '@angular/core';
import { applyOrganiserStyles } from './organiser-styles';
import { preserveAspectRatios } from './preserve-aspect-ratios';
import { sanitiseToFragment } from './sanitise-html';

/**
 * Shows an organiser's sanitised markup, without embedded components (for those, see `pvCompileHtml`). The layout
 * uses this directive only inside `@defer`, to keep the sanitiser out of the layout's own script.
 */
@Directive({ selector: '[pvSafeHtml]', host: { class: 'pv-rich-text' } })
export class SafeHtmlDirective {
  readonly pvSafeHtml = input.required<string | null | undefined>();

  constructor() {
    const host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    effect((onCleanup) => {
      const markup = sanitiseToFragment(this.pvSafeHtml(), 'organiser');
      preserveAspectRatios(markup);
      onCleanup(applyOrganiserStyles(markup, host));
      host.replaceChildren(markup);
    });
  }
}
