/**
 * Whether the app may move the focus by itself. In an iframe on an organiser's website, that would take the focus from
 * the surrounding page, and scroll it.
 */
export const mayTakeFocus = (): boolean => window === window.parent || document.hasFocus();
