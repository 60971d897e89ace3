import { Directive, effect, ElementRef, inject, Injector, input, untracked } from '@angular/core';
import { ActivatedRoute } from '@angular/router';
import { isolatePhoneNumbers } from '@core/content/html/detect-links';
import { applyOrganiserStyles } from '@core/content/html/organiser-styles';
import { preserveAspectRatios } from '@core/content/html/preserve-aspect-ratios';
import { sanitiseAttendeeHtml } from '@core/content/html/sanitise-attendee-html';
import { sanitiseToFragment, type HtmlAuthor } from '@core/content/html/sanitise-html';
import { observeSize } from '@core/device/browser/observe-size';
import { asapScheduler, auditTime, filter, merge } from 'rxjs';
import { chooseIconFont } from '../icon/organiser-icon.directive';
import { fixTextContrast } from './fix-text-contrast';
import { HtmlService } from './html.service';

/** Shows markup from the server, cleaned according to its author, with its embedded elements as components. */
@Directive({ selector: '[pvCompileHtml]', host: { class: 'pv-rich-text' } })
export class CompileHtmlDirective {
  readonly pvCompileHtml = input.required<string | null | undefined>();
  /** Give "attendee" for whatever an attendee can edit, and "anyone" if organisers write it too. */
  readonly author = input.required<HtmlAuthor>();
  /** A selector that narrows down what an attendee's text may hold. */
  readonly elements = input(':not(img, pv-video)');

  constructor() {
    const host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    const injector = inject(Injector);
    const html = inject(HtmlService);
    // An organiser's styles hold for all texts of a page, but not for a dialog over it, whose route has no parent.
    const scope = inject(ActivatedRoute, { optional: true })?.parent ? 'page' : undefined;

    effect((onCleanup) => {
      const text = this.pvCompileHtml();
      const author = this.author();
      const markup =
        author === 'organiser' ? sanitiseToFragment(text, author) : sanitiseAttendeeHtml(text, this.elements(), author);
      if (author === 'organiser') {
        preserveAspectRatios(markup);
        onCleanup(applyOrganiserStyles(markup, host, scope));
        if (/\p{Script=Arabic}/u.test(markup.textContent)) isolatePhoneNumbers(markup);
        // A picture whose shape was not known may now lie behind words that had vanished, and leave the text's size as
        // it was.
        const unsized = [...markup.querySelectorAll('img:not([style*="--pv-shape"])')];
        const arrived$ = merge(...unsized.map(observeSize)).pipe(filter(() => !!host.querySelector('[data-lost]')));
        const size = merge(observeSize(host), arrived$)
          // Many may arrive at once.
          .pipe(auditTime(0, asapScheduler))
          .subscribe(() => {
            letScrollIfTooWide(host);
            fixTextContrast(host);
          });
        // A linked style sheet may change the colours when it arrives, and leave the size as it was.
        const onLoad = ({ target }: Event) => {
          if (target === host || target instanceof HTMLLinkElement) fixTextContrast(host, true);
        };
        host.addEventListener('load', onLoad, { capture: true });
        onCleanup(() => {
          size.unsubscribe();
          host.removeEventListener('load', onLoad, { capture: true });
        });
      }
      host.replaceChildren(markup);
      if (document.dir === 'rtl') {
        const { dir } = host;
        directByMajority(host);
        // To the styles, an empty one is an organiser's choice.
        onCleanup(() => (dir ? (host.dir = dir) : host.removeAttribute('dir')));
      }
      host.querySelectorAll('.material-icons, .material-icons-outlined').forEach((icon) => void chooseIconFont(icon));
      onCleanup(untracked(() => html.embedComponents(host, injector)));
    });
  }
}

/** An Arabic sentence may begin with an English name, by which the browser would judge it. */
function directByMajority(host: HTMLElement): void {
  // A direction also holds for all blocks within, where an English one has to keep its own.
  const blocks = 'p, li, h1, h2, h3, h4, h5, h6, div, td, th, blockquote, dt, dd, pre, figcaption';
  for (const block of [host, ...host.querySelectorAll<HTMLElement>(blocks)]) {
    // Where there are several lines, the browser judges each by itself, as they may be in two languages.
    if (block.querySelector(`${blocks}, br`) || (block.dir && block.dir !== 'auto')) continue;
    const count = (letters: RegExp) => block.textContent.match(letters)?.join('').length ?? 0;
    // Names, which begin with a capital, and addresses stand in sentences of either language.
    if (count(/\p{Script=Arabic}+/gu) > count(/(?<![\p{L}@./])\p{Ll}+/gu)) block.dir = 'rtl';
  }
}

/** Not always, since a box that scrolls cuts off shadows, and the ring around what has the focus. */
function letScrollIfTooWide(host: HTMLElement): void {
  const isTooWide = host.scrollWidth > host.clientWidth;
  host.classList.toggle('too-wide', isTooWide);
  if (isTooWide) host.tabIndex = 0;
  else host.removeAttribute('tabindex');
}
