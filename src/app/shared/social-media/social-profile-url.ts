import type { SocialInfo } from '@core/api/models/social-info.model';
import { attendeeLink, parseLink } from '@core/content/links/safe-url';
import { environment } from '@environments/environment';

const TWITTER_HOST = /^((www|mobile)\.)?(twitter|x)\.com$/;

export type AccountOwner = 'person' | 'company';

/** The path between the host and the account's name, for networks whose profile URLs contain such a path. */
const PROFILE_PATHS: Record<string, Record<AccountOwner, string> | undefined> = {
  linkedin: { person: 'in/', company: 'company/' },
  snapchat: { person: 'add/', company: 'add/' },
};

const baseOf = (site: string): string | undefined =>
  (environment.socialNetworkUrls as Partial<Record<string, string>>)[site];

/**
 * Encodes an account name for a URL. Keeps a leading "@" and slashes, as in "channel/UC7", because the networks expect
 * them.
 */
export function encodeHandle(name: string): string {
  return encodeURIComponent(name).replace(/^%40/, '@').replaceAll('%2F', '/');
}

/** Returns the URL of the account's profile, or "" for an unknown network. */
export function accountUrl(site: string, name: string, owner: AccountOwner): string {
  const base = baseOf(site);
  return base && name ? `${base}${PROFILE_PATHS[site]?.[owner] ?? ''}${encodeHandle(name)}` : '';
}

/** Keeps a link to Twitter's own host. Treats anything else as an account name, even a link to another host. */
export function getTwitterLink(value: string): string {
  const base = environment.socialNetworkUrls.twitter;
  const host = value.includes('/') ? parseLink(value)?.host : undefined;
  return host && (TWITTER_HOST.test(host) || host === new URL(base).host)
    ? attendeeLink(value)
    : base + encodeHandle(value);
}

/**
 * Returns the link for the entered text: a URL ("www.maya.example"), an account name ("maya.lind", "/maya", "maya/"),
 * or the end of a profile URL ("in/maya"). The result never leads to a page of this app, even if the input starts with
 * "/".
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
