import { parseWholeId } from '@core/api/http/api-path';
import createPurifier, { type Config } from 'dompurify';
import { ATTENDEE_LINK, addMissingScheme, httpUrl } from '../links/safe-url';
import { preventDomClobbering } from './prevent-dom-clobbering';
import { BLOCK_ELEMENTS, unwrapElementsExcept } from './unwrap-elements';

/**
 * The author of some markup, which decides what is allowed in it. Organisers may lay out whole pages. Attendees may
 * format text, and add images and videos. Use `anyone` if the author is unknown: like `attendee`, but also allows
 * buttons that open a module.
 */
export type HtmlAuthor = 'organiser' | 'attendee' | 'anyone';

const ATTENDEE_ELEMENTS =
  'a, b, blockquote, br, div, em, h1, h2, h3, h4, h5, h6, hr, i, img, li, ol, p, pre, pv-tag, pv-video, s, span, strike, ' +
  'strong, table, tbody, td, tfoot, th, thead, tr, u, ul';
const MODULE_BUTTONS = ':is(pv-open-module, [pv-open-module])';

const ATTENDEE_CONFIG = {
  ALLOWED_TAGS: `${ATTENDEE_ELEMENTS}, ${BLOCK_ELEMENTS}`.split(', '),
  ALLOWED_ATTR: ['alt', 'data-tagged-ct', 'data-tagged-id', 'href', 'src', 'videoid'],
  ADD_URI_SAFE_ATTR: ['data-tagged-ct', 'data-tagged-id', 'id', 'pv-open-module', 'videoid'],
  ALLOWED_URI_REGEXP: ATTENDEE_LINK,
  ALLOW_ARIA_ATTR: false,
  ALLOW_DATA_ATTR: false,
} satisfies Config;

const SANITISER_CONFIGS: Record<HtmlAuthor, Config> = {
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
    // Allows links to other apps. Script and data URLs stay blocked.
    ALLOW_UNKNOWN_PROTOCOLS: true,
    // Without this, a leading `style` element would be parsed into the head, and lost.
    FORCE_BODY: true,
    // If enabled, this would also remove harmless names of form fields, such as `title`. `preventDomClobbering` removes
    // only harmful names.
    SANITIZE_DOM: false,
  },
  attendee: ATTENDEE_CONFIG,
  anyone: {
    ...ATTENDEE_CONFIG,
    ALLOWED_TAGS: [...ATTENDEE_CONFIG.ALLOWED_TAGS, 'button', 'pv-open-module'],
    ALLOWED_ATTR: [...ATTENDEE_CONFIG.ALLOWED_ATTR, 'id', 'pv-open-module'],
  },
};

/**
 * The fields in organisers' forms that browsers fill with the user's saved password. The form could send the password
 * anywhere. Remove these fields instead of changing their type, because browsers would still fill them in.
 */
const PASSWORD_FIELDS = "[type='password' i], [autocomplete*='password' i]";

/**
 * Matches formatting tags, to remove their attributes before the text is parsed. Browsers reopen unclosed formatting
 * tags in every paragraph, but at most three identical tags. So a short text whose tags differ in their attributes
 * could become millions of elements.
 */
const FORMATTING_TAGS = /<(b|big|code|em|font|i|nobr|s|small|strike|strong|tt|u)(?=[\s/])[^>]*(?:>|$)/gi;

const NON_BOLD_TAGS =
  /<(?:b|strong)(?=[^<>]*\sstyle=)(?:\s+(?:style=(["'])font-weight:\s*(?:normal|400);?\1|id=(["'])[\w-]*\2)){1,2}\s*>/gi;

const purifier = createPurifier();

// Cleans the content of iframes and style sheets first, because the purifier would remove the whole element if its
// content looks like markup.
purifier.addHook('uponSanitizeElement', (element) => {
  // Removes an iframe's content, which is only a fallback for browsers without iframes.
  if (element instanceof HTMLIFrameElement) element.replaceChildren();
  else if (element instanceof HTMLStyleElement) element.textContent = withoutMarkup(element.textContent);
});

purifier.addHook('uponSanitizeAttribute', (element, attribute) => {
  // Don't call methods of the element here. If a form has a field named "getAttribute", `form.getAttribute` is that
  // field instead of the method.
  if (attribute.attrName === urlAttribute(element)) attribute.attrValue = addMissingScheme(attribute.attrValue);
  // Removes referrer policies that send the page's full URL, which may contain a token, such as for a password reset.
  if (attribute.attrName === 'referrerpolicy' && /^(unsafe-url|no-referrer-when-downgrade)$/i.test(attribute.attrValue))
    attribute.keepAttr = false;
});

/**
 * Removes the `<b style="font-weight:normal">` that some editors add around copied text. Attendees' markup loses its
 * `style` attributes, so all of the text would be bold. Keeps a `<b>` with attributes other than `style` and `id`,
 * because these may have a function, such as opening a module.
 */
export function removeNonBoldTags(html: string | null | undefined): string {
  return (html ?? '').replace(NON_BOLD_TAGS, '');
}

/**
 * Parses markup into nodes that can't run scripts. Insert the nodes themselves, because parsing their HTML again may
 * change them.
 */
export function sanitiseToFragment(html: string | null | undefined, author: HtmlAuthor): DocumentFragment {
  const markup = author === 'organiser' ? (html ?? '') : removeNonBoldTags(html).replace(FORMATTING_TAGS, '<$1>');
  if (!/[<&]/.test(markup)) {
    // Skips the purifier for plain text, because each call creates a whole document.
    const text = new DocumentFragment();
    text.append(markup);
    return text;
  }

  const fragment =
    purifier.sanitize(markup, { ...SANITISER_CONFIGS[author], RETURN_DOM_FRAGMENT: true }) ?? new DocumentFragment();
  if (author === 'organiser') {
    dropUnlessHttp(fragment, 'embed, iframe');
    // Removes only an invalid URL, not the `object` itself, which then shows its fallback content.
    for (const object of fragment.querySelectorAll('object'))
      if (!httpUrl(object.getAttribute('data'))) object.removeAttribute('data');
    for (const link of fragment.querySelectorAll('link')) if (!isStyleSheet(link)) link.remove();
    for (const field of fragment.querySelectorAll(PASSWORD_FIELDS)) field.remove();
    preventDomClobbering(fragment);
  } else {
    dropUnlessHttp(fragment, 'img');
    // Any id but a whole number could conflict with an element of the app, or with a global variable.
    dropNonIntegerIds(fragment, 'id');
    dropNonIntegerIds(fragment, 'pv-open-module');
    // Unwraps links whose URL was rejected, and module buttons inside another module button, because a button's content
    // is moved into a component.
    const unwanted = `a:not([href], [pv-open-module]), ${MODULE_BUTTONS} ${MODULE_BUTTONS}`;
    unwrapElementsExcept(fragment, `:is(${ATTENDEE_ELEMENTS}, ${MODULE_BUTTONS}):not(${unwanted})`);
  }
  dropNonIntegerIds(fragment, 'data-tagged-id');
  return fragment;
}

/**
 * Removes `<!--`, which once hid style sheets from old browsers, and escapes any other `<`. Keeps `-->`, which browsers
 * ignore in a style sheet.
 */
function withoutMarkup(css: string): string {
  return (
    css
      .replace(/(^|[;}/]|-->)\s*<!--/g, '$1')
      // Adds a space after the `<` in a comparison, such as `(width<600px)`.
      .replace(/<(?=\d)/g, '< ')
      // Escapes the `<` in a URL, such as `url("data:image/svg+xml,<svg …")`.
      .replace(/<(?=[\w/!])/g, '\\3c ')
  );
}

function urlAttribute(element: Element): string {
  if (element instanceof HTMLObjectElement) return 'data';
  return element instanceof HTMLIFrameElement || element instanceof HTMLEmbedElement ? 'src' : 'href';
}

function dropUnlessHttp(fragment: DocumentFragment, selector: string): void {
  for (const element of fragment.querySelectorAll(selector))
    if (!httpUrl(element.getAttribute('src'))) element.remove();
}

function dropNonIntegerIds(fragment: DocumentFragment, idAttribute: string): void {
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
