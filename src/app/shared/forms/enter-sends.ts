import { isComposing } from '@core/util/text/is-composing';

/**
 * Returns whether Enter sends the text, and if so, prevents the line break. During IME composition, it returns false.
 */
export function enterSends(event: Event): boolean {
  if (isComposing(event as KeyboardEvent)) return false;
  event.preventDefault();
  return true;
}
