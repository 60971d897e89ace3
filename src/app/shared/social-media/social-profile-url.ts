import type { SocialInfo } from '@core/api/models/social-info.model';
import { attendeeLink, parseLink } from '@core/content/links/safe-url';
import { environment } from '@environments/environment';

const TWITTER_HOST = /^((www|mobile)\.)?(twitter|x)\.com$/;

export type AccountOwner = 'person' | 'company';

/** What stands before the account's name at the networks that do not start with it. */
const PROFILE_PATHS: Record<string, Record<AccountOwner, string> | undefined> = {
  linkedin: { person: 'in/', company: 'company/' },
  snapchat: { person: 'add/', company: 'add/' },
};

const baseOf = (site: string): string | undefined =>
  (environment.socialNetworkUrls as Partial<Record<string, string>>)[site];

/**
 * An account name within an address. The networks want a leading at sign as it is, and slashes, as in "channel/UC7".
 */
export function encodeHandle(name: string): string {
  return encodeURIComponent(name).replace(/^%40/, '@').replaceAll('%2F', '/');
}

/** The account's page on the network's own site; nothing for a network that the app does not know. */
export function accountUrl(site: string, name: string, owner: AccountOwner): string {
  const base = baseOf(site);
  return base && name ? `${base}${PROFILE_PATHS[site]?.[owner] ?? ''}${encodeHandle(name)}` : '';
}

/** An address on Twitter's own host stays; anything else, an address elsewhere too, is taken for a handle. */
export function getTwitterLink(value: string): string {
  const base = environment.socialNetworkUrls.twitter;
  const host = value.includes('/') ? parseLink(value)?.host : undefined;
  return host && (TWITTER_HOST.test(host) || host === new URL(base).host)
    ? attendeeLink(value)
    : base + encodeHandle(value);
}

/**
 * What the owner typed is an address ("www.maya.example"), the name of their account ("maya.lind", "/maya", "maya/"),
 * or the end of an address at the network ("in/maya"). It is never a page of this app.
 */
export function socialProfileUrl({ site, info }: Pick<SocialInfo, 'site' | 'info'>, owner: AccountOwner): string {
  const text = (info ?? '')
    .trim()
    .replace(/^\/+/, '')
    .replace(/^([^/:.]+)\/$/, '$1');
  if (site === 'twitter') return getTwitterLink(text);
  if (!/[/:]|^www\./i.test(text)) return accountUrl(site, text, owner);
  const base = baseOf(site);
  return attendeeLink(text) || (base && !text.includes(':') ? base + text : '');
}
