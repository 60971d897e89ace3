import { environment } from '@environments/environment';
import { accountUrl, encodeHandle } from '@shared/social-media/social-profile-url';
import type { SocialNetwork } from './social-media.model';

const MAX_FACEBOOK_SIZE = 500;

const sites = () => environment.socialNetworkUrls;

/** Returns the URL of the account on the social network's own site. */
export function getProfileUrl(network: SocialNetwork, username: string): string {
  return `${accountUrl(network, username, 'company')}/`;
}

export function getFacebookIframeConfig(username: string, body: Pick<Element, 'clientWidth' | 'clientHeight'>) {
  const width = Math.min(MAX_FACEBOOK_SIZE, body.clientWidth);
  const height = Math.min(MAX_FACEBOOK_SIZE, body.clientHeight);
  const href = `${encodeURIComponent(sites().facebook)}${encodeHandle(username)}%2F`;
  const url =
    `${sites().facebook}plugins/page.php?href=${href}&tabs=timeline&small_header=false&width=${width}&height=${height}` +
    '&adapt_container_width=true&hide_cover=false&show_facepile=false&appId';
  return { url, width, height };
}

export function getYoutubeIframeUrl(username: string): string {
  return `${sites().youtube}embed/?listType=user_uploads&list=${encodeHandle(username)}&controls=0`;
}

export function getSnapchatImageUrl(username: string): string {
  return `${sites().snapcodes}web/deeplink/snapcode?username=${encodeHandle(username)}&type=PNG`;
}

export function getTwitterUserUrl(screenName: string): string {
  return sites().twitter + encodeHandle(screenName);
}

export function getTwitterHashtagUrl(hashtag: string): string {
  return `${sites().twitter}hashtag/${encodeURIComponent(hashtag)}`;
}

export function getTwitterSearchUrl(query: string): string {
  return `${sites().twitter}search?q=${encodeURIComponent(query)}`;
}
