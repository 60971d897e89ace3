import { environment } from '@environments/environment';

/** Asks for an image at a size. The size takes the place of any query that the URL had. */
export function applyDimensions(url: string | null | undefined, width?: number, height = width): string {
  if (!url) return '';
  if (!width && !height) return url;
  return url.replace(/(\?[^#]*)?(#.*)?$/s, `?d=${width ?? ''}x${height ?? ''}$2`);
}

/** Only the media host can scale; any other image keeps its URL. */
export function sizedImageUrl(url: string | null | undefined, width?: number, height = width): string {
  const mediaUrl = environment.PV_MEDIA_URL;
  return width && mediaUrl && url?.includes(mediaUrl) ? applyDimensions(url, width, height) : (url ?? '');
}

/** Asks any host for an image at a size, and keeps the query that the URL had: it may be a signature. */
export function appendDimensions(url: string, width: number, height: number): string {
  return url.replace(/^[^#]*/, (address) => `${address}${address.includes('?') ? '&' : '?'}d=${width}x${height}`);
}
