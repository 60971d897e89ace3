import type { AppTheme } from '../app-settings.model';
import { determineShade } from './palette';

/**
 * Whether text may be unreadable if it stands directly on the event's background: the background is an image, or its
 * colour is as dark or light as the text's.
 */
export function backgroundHidesText(theme: AppTheme | null): boolean {
  if (!theme) return false;
  const { background_image: image, background_color: color, default_text_color: text } = theme;
  return !!image || (!!color && determineShade(color) === determineShade(text));
}
