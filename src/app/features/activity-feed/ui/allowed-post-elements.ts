import { environment } from '@environments/environment';

/**
 * Returns a selector for the HTML elements that posts and comments may contain. Allows images only from the media host,
 * because any other host would learn who reads the feed. This also applies to organisers' posts, which can't be
 * distinguished from attendees' posts.
 */
export function allowedPostElements(): string {
  const mediaHost = environment.PV_MEDIA_URL.replace(/\/*$/, '/');
  return `:not(img:not([src^="${CSS.escape(mediaHost)}"]))`;
}
