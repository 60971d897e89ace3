import { topOverlay } from '@core/overlays/dialogs/top-overlay';

export const TEXT_ENTRY = 'input, textarea, select, [contenteditable]';

/** Whoever is in a field goes on writing there, whatever has come meanwhile. An embedded page may have fields, too. */
export const isWriting = (): boolean => !!document.activeElement?.matches(`${TEXT_ENTRY}, iframe`);

/** The user is typing or answering a dialog: a page must neither act on keys nor move the focus. */
export function keyboardIsTaken(): boolean {
  return isWriting() || !!topOverlay();
}
