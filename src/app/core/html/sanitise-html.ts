import createPurifier, { type Config } from 'dompurify';
import { parseId } from '../api/api-path';
import { httpUrl } from '../links/safe-url';

/** Who wrote the markup: organisers lay out whole pages, attendees only format their words. */
export type HtmlProfile = 'organiser' | 'attendee';

const PROFILES: Record<HtmlProfile, Config> = {
  organiser: {
    ADD_TAGS: ['iframe'],
    ADD_ATTR: [
      'allow',
      'allowfullscreen',
      'frameborder',
      'scrolling',
      'sandbox',
      'referrerpolicy',
      'target',
      'options',
      'videoid',
      'pv-open-module',
    ],
    CUSTOM_ELEMENT_HANDLING: { tagNameCheck: /^pv-[a-z-]+$/ },
    // Links into other apps are welcome; the script and data schemes stay refused.
    ALLOW_UNKNOWN_PROTOCOLS: true,
    // Without this a leading style element is parsed into the head, and lost.
    FORCE_BODY: true,
  },
  attendee: {
    ALLOWED_TAGS: ['p', 'br', 'b', 'strong', 'i', 'em', 'u', 's', 'strike', 'ol', 'ul', 'li', 'a', 'pv-tag'],
    ALLOWED_ATTR: ['href', 'data-tagged-ct', 'data-tagged-id'],
    ADD_URI_SAFE_ATTR: ['data-tagged-ct', 'data-tagged-id'],
    ALLOWED_URI_REGEXP: /^(?:https?|mailto|tel):/i,
    ALLOW_ARIA_ATTR: false,
    ALLOW_DATA_ATTR: false,
  },
};

const purifier = createPurifier();

purifier.addHook('afterSanitizeAttributes', (element) => {
  if (parseId(element.getAttribute('data-tagged-id')) === undefined) element.removeAttribute('data-tagged-id');
});

/** Markup as nodes that cannot run script. Insert the nodes themselves: parsing their text again may change them. */
export function sanitiseToFragment(html: string | null | undefined, profile: HtmlProfile): DocumentFragment {
  const markup = html ?? '';
  if (!/[<&]/.test(markup)) {
    // Most of what people type is plain, and the purifier makes a whole document for each text that it reads.
    const text = new DocumentFragment();
    text.append(markup);
    return text;
  }

  const fragment =
    purifier.sanitize(markup, { ...PROFILES[profile], RETURN_DOM_FRAGMENT: true }) ?? new DocumentFragment();
  for (const frame of fragment.querySelectorAll('iframe')) {
    if (!httpUrl(frame.getAttribute('src'))) frame.remove();
  }
  return fragment;
}

export function sanitiseHtml(html: string | null | undefined, profile: HtmlProfile): string {
  return serialise(sanitiseToFragment(html, profile));
}

export function serialise(fragment: DocumentFragment): string {
  const holder = fragment.ownerDocument.createElement('div');
  holder.append(fragment);
  return holder.innerHTML;
}
