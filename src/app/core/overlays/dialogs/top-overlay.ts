import type { IonicOverlay } from './present-overlay';

type Overlay = HTMLElement & IonicOverlay & { backdropDismiss: boolean };

/**
 * The last one opened of those on show. Asks the document, as Ionic's controllers do: importing these would add them to
 * the first download.
 */
export function topOverlay(kinds = 'ion-alert, ion-modal, ion-popover, ion-action-sheet'): Overlay | undefined {
  return [...document.querySelectorAll<Overlay>(kinds)]
    .filter((one) => !one.classList.contains('overlay-hidden'))
    .at(-1);
}
