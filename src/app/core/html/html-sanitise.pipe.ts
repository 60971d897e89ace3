import { Pipe, type PipeTransform } from '@angular/core';
import { linkTextNodes } from './detect-links';
import { sanitiseToFragment, serialise } from './sanitise-html';

/** What an attendee wrote, cut down to the short allow-list and with its addresses linked: `[pvCompileHtml]="text | htmlSanitise"`. */
@Pipe({ name: 'htmlSanitise' })
export class HtmlSanitisePipe implements PipeTransform {
  transform(html: string | null | undefined): string {
    const fragment = sanitiseToFragment(html, 'attendee');
    linkTextNodes(fragment);
    return serialise(fragment);
  }
}
