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

/**
 * Renders HTML from the server, sanitised according to its author. Custom elements in the HTML, such as `pv-tag`,
 * become components.
 */
@Directive({ selector: '[pvCompileHtml]', host: { class: 'pv-rich-text' } })
export class CompileHtmlDirective {
  readonly pvCompileHtml = input.required<string | null | undefined>();
  /** Decides which markup is allowed. "anyone" is for text that an attendee or an organiser may have written. */
  readonly author = input.required<HtmlAuthor>();
  /** A CSS selector for the elements to keep in an attendee's text. All others are replaced by their content. */
  readonly elements = input(':not(img, pv-video)');

  constructor() {
    const host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    const injector = inject(Injector);
    const html = inject(HtmlService);
    // On a page, a style sheet in an organiser's HTML applies to all organisers' HTML. In a dialog, it applies only to
    // the HTML that contains it. Dialogs are rendered outside the router outlets, so they inject the root route, which
    // has no parent.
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
        // An image of unknown size may grow behind text that `fixTextContrast` has marked as invisible (`data-lost`).
        // The host may keep its size when this happens, so these images are observed, too.
        const unsized = [...markup.querySelectorAll('img:not([style*="--pv-shape"])')];
        const imageResized$ = merge(...unsized.map(observeSize)).pipe(
          filter(() => !!host.querySelector('[data-lost]')),
        );
        const resizing = merge(observeSize(host), imageResized$)
          // Runs only once if several images load simultaneously.
          .pipe(auditTime(0, asapScheduler))
          .subscribe(() => {
            letScrollIfTooWide(host);
            fixTextContrast(host);
          });
        // A linked style sheet may change colours later, without resizing the host, so the contrast is checked again.
        const onLoad = ({ target }: Event) => {
          if (target === host || target instanceof HTMLLinkElement) fixTextContrast(host, true);
        };
        host.addEventListener('load', onLoad, { capture: true });
        onCleanup(() => {
          resizing.unsubscribe();
          host.removeEventListener('load', onLoad, { capture: true });
        });
      }
      host.replaceChildren(markup);
      if (document.dir === 'rtl') {
        const { dir } = host;
        directByMajority(host);
        // Removes the attribute instead of emptying it, because the style sheet treats even an empty `dir` as an
        // organiser's choice.
        onCleanup(() => (dir ? (host.dir = dir) : host.removeAttribute('dir')));
      }
      host.querySelectorAll('.material-icons, .material-icons-outlined').forEach((icon) => void chooseIconFont(icon));
      onCleanup(untracked(() => html.embedComponents(host, injector)));
    });
  }
}

/**
 * Sets each block's text direction by the majority of its letters. Browsers go by the first letter, but an Arabic
 * sentence may start with an English name.
 */
function directByMajority(host: HTMLElement): void {
  // Only the innermost blocks get a direction. The direction of an outer block would also apply to English blocks
  // inside it.
  const blocks = 'p, li, h1, h2, h3, h4, h5, h6, div, td, th, blockquote, dt, dd, pre, figcaption';
  for (const block of [host, ...host.querySelectorAll<HTMLElement>(blocks)]) {
    // Skips a block with several lines, because the lines may be in different languages. The browser then chooses each
    // line's direction.
    if (block.querySelector(`${blocks}, br`) || (block.dir && block.dir !== 'auto')) continue;
    const count = (letters: RegExp) => block.textContent.match(letters)?.join('').length ?? 0;
    // Counts only Latin words that start with a lowercase letter. Even Arabic sentences may contain Latin names and web
    // or e-mail addresses, so names and most parts of addresses don't count.
    if (count(/\p{Script=Arabic}+/gu) > count(/(?<![\p{L}@./])\p{Ll}+/gu)) block.dir = 'rtl';
  }
}

/** Makes the text scrollable only if it is too wide, because a scrollable box cuts off shadows and focus outlines. */
function letScrollIfTooWide(host: HTMLElement): void {
  const isTooWide = host.scrollWidth > host.clientWidth;
  host.classList.toggle('too-wide', isTooWide);
  if (isTooWide) host.tabIndex = 0;
  else host.removeAttribute('tabindex');
}
