import { parseWholeId } from '@core/api/http/api-path';
import createPurifier, { type Config } from 'dompurify';
import { ATTENDEE_LINK, addMissingScheme, httpUrl } from '../links/safe-url';
import { preventDomClobbering } from './prevent-dom-clobbering';
import { BLOCK_ELEMENTS, unwrapElementsExcept } from './unwrap-elements';

/**
 * Who wrote the markup: organisers lay out whole pages, attendees format their words, and may add pictures and videos.
 * Where nothing tells who it was, anyone may do as an attendee, and add what opens a module.
 */
export type HtmlAuthor = 'organiser' | 'attendee' | 'anyone';

const ATTENDEE_ELEMENTS =
  'a, b, blockquote, br, div, em, h1, h2, h3, h4, h5, h6, hr, i, img, li, ol, p, pre, pv-tag, pv-video, s, span, strike, ' +
  'strong, table, tbody, td, tfoot, th, thead, tr, u, ul';
const MODULE_BUTTONS = ':is(pv-open-module, [pv-open-module])';

const ATTENDEE = {
  ALLOWED_TAGS: `${ATTENDEE_ELEMENTS}, ${BLOCK_ELEMENTS}`.split(', '),
  ALLOWED_ATTR: ['alt', 'data-tagged-ct', 'data-tagged-id', 'href', 'src', 'videoid'],
  ADD_URI_SAFE_ATTR: ['data-tagged-ct', 'data-tagged-id', 'id', 'pv-open-module', 'videoid'],
  ALLOWED_URI_REGEXP: ATTENDEE_LINK,
  ALLOW_ARIA_ATTR: false,
  ALLOW_DATA_ATTR: false,
} satisfies Config;

const PROFILES: Record<HtmlAuthor, Config> = {
  organiser: {
    ADD_TAGS: ['embed', 'iframe', 'link', 'object'],
    ADD_ATTR: [
      'data',
      'allow',
      'allowfullscreen',
      'frameborder',
      'sandbox',
      'referrerpolicy',
      'target',
      'accept-charset',
      'formaction',
      'formenctype',
      'formmethod',
      'formnovalidate',
      'formtarget',
      'options',
      'videoid',
      'pv-open-module',
    ],
    CUSTOM_ELEMENT_HANDLING: { tagNameCheck: /^pv-[a-z-]+$/ },
    // Links into other apps are welcome; the script and data schemes stay refused.
    ALLOW_UNKNOWN_PROTOCOLS: true,
    // Without this a leading style element is parsed into the head, and lost.
    FORCE_BODY: true,
    // This would remove the names of all form fields. `preventDomClobbering` removes only those that do harm.
    SANITIZE_DOM: false,
  },
  attendee: ATTENDEE,
  anyone: {
    ...ATTENDEE,
    ALLOWED_TAGS: [...ATTENDEE.ALLOWED_TAGS, 'button', 'pv-open-module'],
    ALLOWED_ATTR: [...ATTENDEE.ALLOWED_ATTR, 'id', 'pv-open-module'],
  },
};

/**
 * Browsers fill in the password that is saved for this address, in every event, and the form could send it anywhere. A
 * field that is made a text field later is still filled in, so it has to go.
 */
const PASSWORD_FIELDS = "[type='password' i], [autocomplete*='password' i]";

/**
 * Browsers open each of these again in every paragraph until it is closed, but no more than three that are alike. If
 * they differ in their attributes, a short text becomes millions of elements. An attendee's have no attributes in the
 * end.
 */
const FORMATTING = /<(b|big|code|em|font|i|nobr|s|small|strike|strong|tt|u)(?=[\s/])[^>]*(?:>|$)/gi;

const NOT_BOLD =
  /<(?:b|strong)(?=[^<>]*\sstyle=)(?:\s+(?:style=(["'])font-weight:\s*(?:normal|400);?\1|id=(["'])[\w-]*\2)){1,2}\s*>/gi;

const purifier = createPurifier();

// The purifier removes a frame or a style sheet that holds anything like markup.
purifier.addHook('uponSanitizeElement', (element) => {
  // An iframe's content is only a fallback for browsers without iframes.
  if (element instanceof HTMLIFrameElement) element.replaceChildren();
  else if (element instanceof HTMLStyleElement) element.textContent = withoutMarkup(element.textContent);
});

purifier.addHook('uponSanitizeAttribute', (element, attribute) => {
  // Calls no method of the element: a form may still have a field that stands in the method's place.
  if (attribute.attrName === addressAttribute(element)) attribute.attrValue = addMissingScheme(attribute.attrValue);
  // The page's own address may hold a token, such as a password reset's, and these would send all of it.
  if (attribute.attrName === 'referrerpolicy' && /^(unsafe-url|no-referrer-when-downgrade)$/i.test(attribute.attrValue))
    attribute.keepAttr = false;
});

/**
 * The same text without what some editors put around all that is copied from them. Without its style, which attendees'
 * texts lose, everything would be bold. One that does more, such as opening a module, stays.
 */
export function removeNonBoldTags(html: string | null | undefined): string {
  return (html ?? '').replace(NOT_BOLD, '');
}

/** Markup as nodes that cannot run script. Insert the nodes themselves: parsing their text again may change them. */
export function sanitiseToFragment(html: string | null | undefined, author: HtmlAuthor): DocumentFragment {
  const markup = author === 'organiser' ? (html ?? '') : removeNonBoldTags(html).replace(FORMATTING, '<$1>');
  if (!/[<&]/.test(markup)) {
    // Most of what people type is plain, and the purifier makes a whole document for each text that it reads.
    const text = new DocumentFragment();
    text.append(markup);
    return text;
  }

  const fragment =
    purifier.sanitize(markup, { ...PROFILES[author], RETURN_DOM_FRAGMENT: true }) ?? new DocumentFragment();
  if (author === 'organiser') {
    dropUnlessHttp(fragment, 'embed, iframe');
    // Without its address, an object shows what it holds, which may be the same thing in another form.
    for (const object of fragment.querySelectorAll('object'))
      if (!httpUrl(object.getAttribute('data'))) object.removeAttribute('data');
    for (const link of fragment.querySelectorAll('link')) if (!isStyleSheet(link)) link.remove();
    for (const field of fragment.querySelectorAll(PASSWORD_FIELDS)) field.remove();
    preventDomClobbering(fragment);
  } else {
    dropUnlessHttp(fragment, 'img');
    // Any other id could pose as an element of the app, or as a global that a library looks for.
    dropUnlessWhole(fragment, 'id');
    dropUnlessWhole(fragment, 'pv-open-module');
    // A link whose address was refused is no link. Each button moves all that lies in it, so none may lie in another.
    const unwanted = `a:not([href], [pv-open-module]), ${MODULE_BUTTONS} ${MODULE_BUTTONS}`;
    unwrapElementsExcept(fragment, `:is(${ATTENDEE_ELEMENTS}, ${MODULE_BUTTONS}):not(${unwanted})`);
  }
  dropUnlessWhole(fragment, 'data-tagged-id');
  return fragment;
}

/**
 * The same style sheet without what opened a comment for old browsers, and with any other `<` encoded. What closed the
 * comment means nothing in a style sheet.
 */
function withoutMarkup(css: string): string {
  return (
    css
      .replace(/(^|[;}/]|-->)\s*<!--/g, '$1')
      // Compares widths, as in `(width<600px)`.
      .replace(/<(?=\d)/g, '< ')
      // Part of an address, as in `url("data:image/svg+xml,<svg …")`.
      .replace(/<(?=[\w/!])/g, '\\3c ')
  );
}

function addressAttribute(element: Element): string {
  if (element instanceof HTMLObjectElement) return 'data';
  return element instanceof HTMLIFrameElement || element instanceof HTMLEmbedElement ? 'src' : 'href';
}

function dropUnlessHttp(fragment: DocumentFragment, selector: string): void {
  for (const element of fragment.querySelectorAll(selector))
    if (!httpUrl(element.getAttribute('src'))) element.remove();
}

function dropUnlessWhole(fragment: DocumentFragment, idAttribute: string): void {
  for (const element of fragment.querySelectorAll(`[${idAttribute}]`))
    if (parseWholeId(element.getAttribute(idAttribute)) === undefined) element.removeAttribute(idAttribute);
}

function isStyleSheet(link: HTMLLinkElement): boolean {
  return link.getAttribute('rel')?.trim().toLowerCase() === 'stylesheet' && !!httpUrl(link.getAttribute('href'));
}

export function sanitiseHtml(html: string | null | undefined, author: HtmlAuthor): string {
  return serialise(sanitiseToFragment(html, author));
}

export function serialise(fragment: DocumentFragment): string {
  const holder = fragment.ownerDocument.createElement('div');
  holder.append(fragment);
  return holder.innerHTML;
}
