import { environment } from '@environments/environment';

/**
 * What the text of a post or a comment may hold. Nothing tells an organiser's from an attendee's, so each may hold what
 * everybody can post: among pictures, only those on the media host. Any other host would learn who reads the feed.
 */
export function allowedPostElements(): string {
  const mediaHost = environment.PV_MEDIA_URL.replace(/\/*$/, '/');
  return `:not(img:not([src^="${CSS.escape(mediaHost)}"]))`;
}
