import { topOverlay } from '../dialogs/top-overlay';

export const TEXT_ENTRY = 'input, textarea, select, [contenteditable]';

/** The user is typing or answering a dialog: a page must neither act on keys nor move the focus. */
export function keyboardIsTaken(): boolean {
  return !!document.activeElement?.matches(TEXT_ENTRY) || !!topOverlay();
}
