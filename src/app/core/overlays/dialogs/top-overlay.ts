import type { IonicOverlay } from './present-overlay';

type Overlay = HTMLElement & IonicOverlay & { backdropDismiss: boolean };

/**
 * Returns the visible overlay that was opened last. Searches the document, as Ionic's controllers do, because importing
 * the controllers would add them to the code that the app loads when it starts.
 */
export function topOverlay(kinds = 'ion-alert, ion-modal, ion-popover, ion-action-sheet'): Overlay | undefined {
  return [...document.querySelectorAll<Overlay>(kinds)]
    .filter((overlay) => !overlay.classList.contains('overlay-hidden'))
    .at(-1);
}
