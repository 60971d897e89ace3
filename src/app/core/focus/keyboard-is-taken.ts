export const TEXT_ENTRY = 'input, textarea, select, [contenteditable]';
const OPEN_OVERLAY = ':is(ion-modal, ion-alert, ion-popover, ion-action-sheet):not(.overlay-hidden)';

/** The user is typing or answering a dialog: a page must neither act on keys nor move the focus. */
export function keyboardIsTaken(): boolean {
  return !!document.activeElement?.matches(TEXT_ENTRY) || !!document.querySelector(OPEN_OVERLAY);
}
