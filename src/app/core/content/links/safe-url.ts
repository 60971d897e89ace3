import { parseUrl } from '@core/api/http/parse-url';

/** They run script, or put an empty page in the app's place. */
const BLOCKED_SCHEMES = ['javascript:', 'vbscript:', 'data:', 'about:', 'blob:', 'ws:', 'wss:'];
/** An attendee's link, unlike an organiser's, may not start another application. */
export const ATTENDEE_LINK = /^(?:(?:https?|mailto|tel):|\/(?![/\\]))/i;
/** "acme.com", "www.example.com/programme" and "example.com:8080", but not "4.5", "n.a." or "maya". */
const HOST = /(?:[\p{L}\p{N}_-]+\.)+[\p{L}\p{N}-]*\p{L}{2}\.?(?::\d+)?(?=[/?#]|$)/u.source;
const BARE_ADDRESS = new RegExp(`^(?://)?(?=${HOST})`, 'u');
const BARE_EMAIL = new RegExp(`^(?=[^\\s/:?#@]+@${HOST}$)`, 'u');

/** An address as people write it, with the scheme that they left away. */
export function addMissingScheme(text: string | null | undefined): string {
  return (text ?? '').trim().replace(BARE_ADDRESS, 'https://').replace(BARE_EMAIL, 'mailto:');
}

/** A link that may be opened: any scheme but those above. A path leads to a page of this app. */
export function parseLink(text: string | null | undefined): URL | undefined {
  const link = addMissingScheme(text);
  const url = link ? parseUrl(link) : undefined;
  return url && !BLOCKED_SCHEMES.includes(url.protocol) ? url : undefined;
}

/** The address in full if it is http or https, else nothing. Frames, media and calls take no other. */
export function httpUrl(text: string | null | undefined): string | undefined {
  const link = addMissingScheme(text);
  // A mere word would be a page of this app.
  const url = /^(?:https?:|\/)/i.test(link) ? parseUrl(link) : undefined;
  return url && ['http:', 'https:'].includes(url.protocol) ? url.href : undefined;
}

/** A link that an attendee typed, or nothing. */
export function attendeeLink(text: string | null | undefined): string {
  const link = addMissingScheme(text);
  return ATTENDEE_LINK.test(link) && parseUrl(link) ? link : '';
}
