import { Directive, effect, ElementRef, inject, Injector, input, untracked } from '@angular/core';
import { ActivatedRoute } from '@angular/router';
import { attendeeText } from '@core/html/attendee-text';
import { applyOrganiserStyles } from '@core/html/organiser-styles';
import { sanitiseToFragment, type HtmlAuthor } from '@core/html/sanitise-html';
import { observeSize } from '../directives/observe-size';
import { chooseIconFont } from '../icon/organiser-icon.directive';
import { HtmlService } from './html.service';
import { markGrounds } from './mark-grounds';

/** Shows server markup, cleaned as its author requires, with its embedded elements alive. */
@Directive({ selector: '[pvCompileHtml]', host: { class: 'pv-rich-text' } })
export class CompileHtmlDirective {
  readonly pvCompileHtml = input.required<string | null | undefined>();
  /** Whatever an attendee can edit is an attendee's. */
  readonly author = input.required<HtmlAuthor>();
  /** A selector that narrows down what an attendee's text may hold. */
  readonly elements = input('*');

  constructor() {
    const host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    const injector = inject(Injector);
    const html = inject(HtmlService);
    // The panels of a page share their styles. A dialog over it has the root's route.
    const scope = inject(ActivatedRoute, { optional: true })?.parent ? 'page' : undefined;

    effect((onCleanup) => {
      const text = this.pvCompileHtml();
      const author = this.author();
      const markup = author === 'organiser' ? sanitiseToFragment(text, author) : attendeeText(text, this.elements());
      if (author === 'organiser') {
        onCleanup(applyOrganiserStyles(markup, host, scope));
        const size = observeSize(host).subscribe(() => {
          letScrollIfTooWide(host);
          markGrounds(host);
        });
        // A linked style sheet need not change the size.
        const onLoad = ({ target }: Event) => {
          if (target === host || target instanceof HTMLLinkElement) markGrounds(host);
        };
        host.addEventListener('load', onLoad, { capture: true });
        onCleanup(() => {
          size.unsubscribe();
          host.removeEventListener('load', onLoad, { capture: true });
        });
      }
      host.replaceChildren(markup);
      host.querySelectorAll('.material-icons, .material-icons-outlined').forEach((icon) => void chooseIconFont(icon));
      onCleanup(untracked(() => html.embedComponents(host, injector)));
    });
  }
}

/** Only then, as a box that scrolls cuts off shadows, and the ring around what has the focus. */
function letScrollIfTooWide(host: HTMLElement): void {
  const isTooWide = host.scrollWidth > host.clientWidth;
  host.classList.toggle('too-wide', isTooWide);
  if (isTooWide) host.tabIndex = 0;
  else host.removeAttribute('tabindex');
}
