import { environment } from '@environments/environment';

/** Adds a size to an image's URL. The size replaces the URL's query. */
export function applyDimensions(url: string | null | undefined, width?: number, height = width): string {
  if (!url) return '';
  if (!width && !height) return url;
  return url.replace(/(\?[^#]*)?(#.*)?$/s, `?d=${width ?? ''}x${height ?? ''}$2`);
}

/** Adds a size only if the image is on the media host, because other hosts can't scale images. */
export function sizedImageUrl(url: string | null | undefined, width?: number, height = width): string {
  const mediaUrl = environment.PV_MEDIA_URL;
  return width && mediaUrl && url?.includes(mediaUrl) ? applyDimensions(url, width, height) : (url ?? '');
}

/** Adds a size to an image's URL on any host. Keeps the query, which may hold a signature. */
export function appendDimensions(url: string, width: number, height: number): string {
  return url.replace(/^[^#]*/, (base) => `${base}${base.includes('?') ? '&' : '?'}d=${width}x${height}`);
}
