import { topOverlay } from '@core/overlays/dialogs/top-overlay';

export const TEXT_FIELDS = 'input, textarea, select, [contenteditable]';

/** Whoever is in a field goes on writing there, whatever has come meanwhile. An embedded page may have fields, too. */
export const isFieldFocused = (): boolean => !!document.activeElement?.matches(`${TEXT_FIELDS}, iframe`);

/** The user is typing or answering a dialog: a page must neither act on keys nor move the focus. */
export function isKeyboardInUse(): boolean {
  return isFieldFocused() || !!topOverlay();
}
