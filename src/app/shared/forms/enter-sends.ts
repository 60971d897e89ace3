import { isComposing } from '@core/util/text/is-composing';

/** Whether a pressed Enter is there to send, and makes no new line. In an input method it picks a word. */
export function enterSends(event: Event): boolean {
  if (isComposing(event as KeyboardEvent)) return false;
  event.preventDefault();
  return true;
}
