/**
 * Whether the app may move the focus by itself. In an iframe on an organiser's website, it may do so only while it has
 * the focus. Otherwise, it would take the focus from the surrounding page, and scroll that page.
 */
export const mayTakeFocus = (): boolean => window === window.parent || document.hasFocus();
