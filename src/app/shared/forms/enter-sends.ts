import { isComposing } from '@core/util/text/is-composing';

/**
 * Returns whether a press of Enter should send the text. If so, also prevents the line break. During IME composition,
 * Enter only accepts the composed characters.
 */
export function enterSends(event: Event): boolean {
  if (isComposing(event as KeyboardEvent)) return false;
  event.preventDefault();
  return true;
}
