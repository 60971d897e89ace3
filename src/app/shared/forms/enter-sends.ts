import { isComposing } from '@core/util/text/is-composing';

/**
 * Call when the user presses Enter. Returns true if this sends the text, and prevents the line break. Returns false
 * during IME composition.
 */
export function enterSends(event: Event): boolean {
  if (isComposing(event as KeyboardEvent)) return false;
  event.preventDefault();
  return true;
}
