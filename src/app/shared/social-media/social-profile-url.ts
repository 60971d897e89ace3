import { parseUrl } from '@core/links/parse-url';
import { attendeeLink } from '@core/links/safe-url';
import type { SocialInfo } from '@core/models/social-info.model';
import { environment } from '@environments/environment';

const TWITTER_HOST = /^((www|mobile)\.)?(twitter|x)\.com$/;

/** An account name as one component of an address. The networks want a leading at sign as it is. */
export function encodeHandle(name: string): string {
  return encodeURIComponent(name).replace(/^%40/, '@');
}

/** An address on Twitter's own host stays; anything else, an address elsewhere too, is taken for a handle. */
export function getTwitterLink(value: string): string {
  const base = environment.socialNetworkUrls.twitter;
  // Without a scheme the browser would look for it below this app's own address.
  const address = /^https?:\/\//i.test(value) ? value : `https://${value}`;
  const host = (value.includes('/') && parseUrl(address)?.host) || '';
  return TWITTER_HOST.test(host) || host === new URL(base).host ? address : base + encodeHandle(value);
}

/** Only Twitter links may be a bare handle; every other is taken for an address. */
export function socialProfileUrl({ site, info }: Pick<SocialInfo, 'site' | 'info'>): string {
  return site === 'twitter' ? getTwitterLink(info) : attendeeLink(info);
}
