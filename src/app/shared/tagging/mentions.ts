import { escapeHtml } from '@core/content/html/escape-html';
import { fullName } from '@core/people/full-name';

export interface TaggedPerson {
  id: number;
  first_name?: string | null;
  last_name?: string | null;
}

/** Markup in which no mention starts: one that is already written, or any other tag. */
const MARKUP = String.raw`<pv-tag\b[^]*?</pv-tag>|</?[a-z][a-z\d-]*(?:\s+[\w-]+="[^"]*")*\s*/?>`;

/** Turns each "@First Last" of these people into a mention element. Of two people with one name, the first counts. */
export function transformDataToHtml(
  text: string,
  people: readonly TaggedPerson[] | null | undefined,
  type = 'people',
): string {
  const elements = new Map<string, string>();
  // Without a name there is nothing to find, and each "@" would do.
  const named = people?.filter((person) => fullName(person)) ?? [];
  for (const person of named) {
    const { id, first_name, last_name } = person;
    const [first, last] = [first_name, last_name].map((name) => parseSpaces(escapeName(name ?? '')));
    const content = `@${fullName({ first_name: first, last_name: last })}`;
    const typed = `@${fullName(person)}`;
    // The text may be as it was typed, or escaped already.
    for (const form of [typed, escapeName(typed)]) {
      if (!elements.has(form))
        elements.set(form, `<pv-tag data-tagged-ct="${type}" data-tagged-id="${id}">${content}</pv-tag>`);
    }
  }
  const longestFirst = [...elements.keys()].sort((a, b) => b.length - a.length).map(literal);
  return text.replace(new RegExp([MARKUP, ...longestFirst].join('|'), 'g'), (match) => elements.get(match) ?? match);
}

/** The mentions in stored HTML, in order. Entities stay in the names, so that they match that HTML again. */
export function transformHtmlToData(html: string): TaggedPerson[] {
  return [...html.matchAll(/<pv-tag[^>]* data-tagged-id="(\d+)"[^>]*>(.*?)<\/pv-tag>/g)].map(([, id, content = '']) => {
    const [first = '', last_name = ''] = content.split(' ');
    return { id: Number(id), first_name: first.slice(1), last_name };
  });
}

/**
 * Makes the blanks within a name fixed ones. The one plain blank left is where `transformHtmlToData` splits the names.
 */
function parseSpaces(name: string): string {
  return name.replaceAll(' ', '&nbsp;');
}

/** A name read back from HTML has its entities already. */
function escapeName(name: string): string {
  return escapeHtml(name).replace(/&amp;(amp|lt|gt|nbsp);/g, '&$1;');
}

function literal(text: string): string {
  return text.replace(/[\\^$.*+?()[\]{}|]/g, '\\$&');
}
