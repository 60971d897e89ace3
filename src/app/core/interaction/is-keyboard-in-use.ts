import { topOverlay } from '@core/overlays/dialogs/top-overlay';

export const TEXT_FIELDS = 'input, textarea, select, [contenteditable]';

/**
 * Whether the focus is in a field or an embedded page, which may have fields. New content must then not take the focus.
 */
export const isFieldFocused = (): boolean => !!document.activeElement?.matches(`${TEXT_FIELDS}, iframe`);

/** Whether the user is typing, or an overlay is open. A page must then neither handle keys nor move the focus. */
export function isKeyboardInUse(): boolean {
  return isFieldFocused() || !!topOverlay();
}
