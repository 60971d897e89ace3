import { Directive, effect, ElementRef, inject, Injector, input, untracked } from '@angular/core';
import { sanitiseToFragment } from '@core/html/sanitise-html';
import { HtmlService } from './html.service';

/** Shows server markup, cleaned, with its embedded elements alive. Pass what attendees wrote through `htmlSanitise` first. */
@Directive({ selector: '[pvCompileHtml]', host: { class: 'pv-rich-text' } })
export class CompileHtmlDirective {
  readonly pvCompileHtml = input.required<string | null | undefined>();

  constructor() {
    const host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    const injector = inject(Injector);
    const html = inject(HtmlService);

    effect((onCleanup) => {
      host.replaceChildren(sanitiseToFragment(this.pvCompileHtml(), 'organiser'));
      onCleanup(untracked(() => html.embedComponents(host, injector)));
    });
  }
}
