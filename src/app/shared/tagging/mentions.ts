import { escapeHtml } from '@core/content/html/escape-html';
import { fullName } from '@core/people/full-name';

export interface TaggedPerson {
  id: number;
  first_name?: string | null;
  last_name?: string | null;
}

/** Matches existing mentions and all HTML tags. `transformDataToHtml` creates no mentions inside them. */
const MARKUP = String.raw`<pv-tag\b[^]*?</pv-tag>|</?[a-z][a-z\d-]*(?:\s+[\w-]+="[^"]*")*\s*/?>`;

/**
 * Replaces each "@First Last" that matches one of `people` with a mention element. If two people have the same name,
 * mentions the first of them.
 */
export function transformDataToHtml(
  text: string,
  people: readonly TaggedPerson[] | null | undefined,
  type = 'people',
): string {
  const elements = new Map<string, string>();
  // Ignores people without a name, who would match every "@".
  const named = people?.filter((person) => fullName(person)) ?? [];
  for (const person of named) {
    const { id, first_name, last_name } = person;
    const [first, last] = [first_name, last_name].map((name) => makeSpacesNonBreaking(escapeName(name ?? '')));
    const content = `@${fullName({ first_name: first, last_name: last })}`;
    const plainMention = `@${fullName(person)}`;
    // The text may be plain text, or HTML in which names are escaped.
    for (const spelling of [plainMention, escapeName(plainMention)]) {
      if (!elements.has(spelling))
        elements.set(spelling, `<pv-tag data-tagged-ct="${type}" data-tagged-id="${id}">${content}</pv-tag>`);
    }
  }
  const longestFirst = [...elements.keys()].sort((a, b) => b.length - a.length).map(escapeRegExp);
  return text.replace(new RegExp([MARKUP, ...longestFirst].join('|'), 'g'), (match) => elements.get(match) ?? match);
}

/**
 * Returns the people mentioned in stored HTML, in order. Their names keep entities such as `&nbsp;`, so that
 * `transformDataToHtml` finds the names in the same HTML.
 */
export function transformHtmlToData(html: string): TaggedPerson[] {
  return [...html.matchAll(/<pv-tag[^>]* data-tagged-id="(\d+)"[^>]*>(.*?)<\/pv-tag>/g)].map(([, id, content = '']) => {
    const [first = '', last_name = ''] = content.split(' ');
    return { id: Number(id), first_name: first.slice(1), last_name };
  });
}

/**
 * Replaces the spaces in a name with non-breaking ones, because `transformHtmlToData` splits the first from the last
 * name at the only normal space.
 */
function makeSpacesNonBreaking(name: string): string {
  return name.replaceAll(' ', '&nbsp;');
}

/** Keeps existing entities, because a name from stored HTML is already escaped. */
function escapeName(name: string): string {
  return escapeHtml(name).replace(/&amp;(amp|lt|gt|nbsp);/g, '&$1;');
}

function escapeRegExp(text: string): string {
  return text.replace(/[\\^$.*+?()[\]{}|]/g, '\\$&');
}
