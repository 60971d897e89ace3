import { parseUrl } from './parse-url';

const SCRIPT_SCHEMES = ['javascript:', 'vbscript:', 'data:'];

/** The address in full if it is http or https, else nothing. Frames, media and calls take no other. */
export function httpUrl(text: string | null | undefined): string | undefined {
  const url = text?.trim() ? parseUrl(text) : undefined;
  return url && ['http:', 'https:'].includes(url.protocol) ? url.href : undefined;
}

/** A link that may be opened: any scheme but those that run script. A bare "www." address is taken as https. */
export function parseLink(text: string | null | undefined): URL | undefined {
  const link = text?.trim();
  const url = link ? parseUrl(link.replace(/^(?=www\.)/i, 'https://')) : undefined;
  return url && !SCRIPT_SCHEMES.includes(url.protocol) ? url : undefined;
}

/** A link that an attendee typed, or nothing: unlike an organiser's, it may not start another application. */
export function attendeeLink(text: string): string {
  return ['http:', 'https:', 'mailto:', 'tel:'].includes(parseLink(text)?.protocol ?? '') || /^\/(?![/\\])/.test(text)
    ? text
    : '';
}
