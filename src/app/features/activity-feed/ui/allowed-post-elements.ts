import { environment } from '@environments/environment';

/**
 * Returns a selector for the HTML elements that posts and comments may contain. Organisers' posts can't be
 * distinguished from attendees', so the same limits apply: images only from the media host, since any other host would
 * learn who reads the feed.
 */
export function allowedPostElements(): string {
  const mediaHost = environment.PV_MEDIA_URL.replace(/\/*$/, '/');
  return `:not(img:not([src^="${CSS.escape(mediaHost)}"]))`;
}
