import type { AppTheme } from '../app-settings.model';
import { determineShade } from './palette';

/** A picture may hide the text that stands on it, and so does a colour as dark, or as light, as the text's. */
export function backgroundHidesText(theme: AppTheme | null): boolean {
  if (!theme) return false;
  const { background_image: picture, background_color: color, default_text_color: text } = theme;
  return !!picture || (!!color && determineShade(color) === determineShade(text));
}
