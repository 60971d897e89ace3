/**
 * Whether the app may move the focus by itself. In a frame on an organiser's website, that would take the keyboard from
 * the page around it, and scroll that page.
 */
export const mayTakeFocus = (): boolean => window === window.parent || document.hasFocus();
