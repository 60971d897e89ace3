import { Pipe, type PipeTransform } from '@angular/core';
import { escapeHtml } from '@core/content/html/escape-html';
import { sanitiseHtml } from '@core/content/html/sanitise-html';
import { getTwitterHashtagUrl, getTwitterSearchUrl, getTwitterUserUrl } from '../../data/social-media-urls';
import type { TwitterStatus } from '../../data/social-media.model';

type Replacement = readonly [search: string, markup: string];

const link = (search: string, href: string, label = search): Replacement => [
  search,
  `<a href="${escapeHtml(href).replaceAll('"', '&quot;')}">${escapeHtml(label)}</a>`,
];

function replacementsOf({ entities, extended_entities }: TwitterStatus): Replacement[] {
  return [
    entities?.hashtags?.map(({ text }) => link(`#${text}`, getTwitterHashtagUrl(text))),
    entities?.urls?.map(({ url, display_url }) => link(url, url, display_url)),
    entities?.user_mentions?.map(({ screen_name }) => link(`@${screen_name}`, getTwitterUserUrl(screen_name))),
    entities?.symbols?.map(({ text }) => link(`$${text}`, getTwitterSearchUrl(text))),
    extended_entities?.media?.map(({ url }): Replacement => [url, '']),
  ].flatMap((replacements) => replacements ?? []);
}

/** Returns a tweet's text as sanitised HTML, with links for its hashtags, URLs, mentions and symbols. */
@Pipe({ name: 'twitterStatus' })
export class TwitterStatusPipe implements PipeTransform {
  transform(status: TwitterStatus): string {
    // The array alternates between plain text and finished links, starting with text. Only the text is searched, so
    // that links are never nested.
    const pieces = [status.full_text ?? ''];
    for (const [search, markup] of replacementsOf(status)) {
      const index = pieces.findIndex((piece, pieceIndex) => pieceIndex % 2 === 0 && piece.includes(search));
      const text = pieces[index];
      if (!search || text === undefined) continue;
      const start = text.indexOf(search);
      pieces.splice(index, 1, text.slice(0, start), markup, text.slice(start + search.length));
    }
    return sanitiseHtml(pieces.join(''), 'attendee');
  }
}
