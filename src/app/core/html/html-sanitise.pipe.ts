import { Pipe, type PipeTransform } from '@angular/core';
import { linkTextNodes } from './detect-links';
import { sanitiseToFragment, serialise } from './sanitise-html';

/** What an attendee wrote, cut down to the short allow-list and with its addresses linked: `[pvCompileHtml]="text | htmlSanitise"`. */
@Pipe({ name: 'htmlSanitise' })
export class HtmlSanitisePipe implements PipeTransform {
  /** `only` is a selector that narrows the list further: other elements give way to their content. */
  transform(html: string | null | undefined, only = '*'): string {
    const fragment = sanitiseToFragment(html, 'attendee');
    for (const element of fragment.querySelectorAll(`:not(${only})`)) element.replaceWith(...element.childNodes);
    // The editor writes a blank line as an empty paragraph, which a browser would fold away.
    for (const blank of fragment.querySelectorAll('p:empty:not(:last-child)'))
      blank.append(document.createElement('br'));
    linkTextNodes(fragment);
    return serialise(fragment);
  }
}
