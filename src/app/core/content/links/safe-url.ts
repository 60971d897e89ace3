import { parseUrl } from '@core/api/http/parse-url';

/** URLs with these schemes run a script, or open an empty page instead of the app. */
const BLOCKED_SCHEMES = ['javascript:', 'vbscript:', 'data:', 'about:', 'blob:', 'ws:', 'wss:'];
/**
 * Matches the links that attendees may write. Unlike an organiser's links, these must not open another app, except for
 * e-mails and calls.
 */
export const ATTENDEE_LINK = /^(?:(?:https?|mailto|tel):|\/(?![/\\]))/i;
/** Matches the host in "acme.com", "www.acme.com/programme" and "acme.com:8080", but not "4.5", "n.a." or "maya". */
const HOST = /(?:[\p{L}\p{N}_-]+\.)+[\p{L}\p{N}-]*\p{L}{2}\.?(?::\d+)?(?=[/?#]|$)/u.source;
const BARE_ADDRESS = new RegExp(`^(?://)?(?=${HOST})`, 'u');
const BARE_EMAIL = new RegExp(`^(?=[^\\s/:?#@]+@${HOST}$)`, 'u');

/** Adds the scheme that people leave out: "acme.com" becomes "https://acme.com". */
export function addMissingScheme(text: string | null | undefined): string {
  return (text ?? '').trim().replace(BARE_ADDRESS, 'https://').replace(BARE_EMAIL, 'mailto:');
}

/** Parses a link of any scheme except `BLOCKED_SCHEMES`. A path is resolved to a page of this app. */
export function parseLink(text: string | null | undefined): URL | undefined {
  const link = addMissingScheme(text);
  const url = link ? parseUrl(link) : undefined;
  return url && !BLOCKED_SCHEMES.includes(url.protocol) ? url : undefined;
}

/** Returns the absolute URL if it is http or https. Iframes, media and video calls may not use other schemes. */
export function httpUrl(text: string | null | undefined): string | undefined {
  const link = addMissingScheme(text);
  // Requires a scheme or a leading "/", because a plain word would resolve to a page of this app.
  const url = /^(?:https?:|\/)/i.test(link) ? parseUrl(link) : undefined;
  return url && ['http:', 'https:'].includes(url.protocol) ? url.href : undefined;
}

/** Returns a link that an attendee typed, or "" if it is not allowed. */
export function attendeeLink(text: string | null | undefined): string {
  const link = addMissingScheme(text);
  return ATTENDEE_LINK.test(link) && parseUrl(link) ? link : '';
}
