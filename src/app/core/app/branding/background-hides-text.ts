import type { AppTheme } from '../app-settings.model';
import { determineShade } from './palette';

/** Whether text directly on the event's background may be unreadable, because of an image or a similar colour. */
export function backgroundHidesText(theme: AppTheme | null): boolean {
  if (!theme) return false;
  const { background_image: image, background_color: color, default_text_color: text } = theme;
  return !!image || (!!color && determineShade(color) === determineShade(text));
}
