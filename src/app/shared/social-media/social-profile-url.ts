import { attendeeLink } from '@core/links/safe-url';
import type { SocialInfo } from '@core/models/social-info.model';
import { environment } from '@environments/environment';

/** Only Twitter links may be a bare handle; every other is taken for an address. */
export function socialProfileUrl({ site, info }: Pick<SocialInfo, 'site' | 'info'>): string {
  if (site !== 'twitter') return attendeeLink(info);
  const base = environment.socialNetworkUrls.twitter;
  const isAddress = /^https?:\/\//i.test(info) || info.includes(`${new URL(base).host}/`);
  return isAddress ? attendeeLink(info) : base + info;
}
