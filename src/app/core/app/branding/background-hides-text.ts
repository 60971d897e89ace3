import type { AppTheme } from '../app-settings.model';
import { determineShade } from './palette';

/**
 * Whether text directly on the event's background may be unreadable, because the background is an image, or because
 * text and background are both light or both dark.
 */
export function backgroundHidesText(theme: AppTheme | null): boolean {
  if (!theme) return false;
  const { background_image: image, background_color: color, default_text_color: text } = theme;
  return !!image || (!!color && determineShade(color) === determineShade(text));
}
