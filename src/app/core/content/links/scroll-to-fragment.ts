import { safeDecodeUriComponent } from './safe-decode-uri-component';

/**
 * Scrolls to the target of a link such as "#parking" in an organiser's page, which may consist of several
 * `.pv-rich-text` elements. Returns `false` if there is no target. A plain "#" has none: the link may be a button.
 */
export function scrollToFragment(link: Element): boolean {
  const name = safeDecodeUriComponent(link.getAttribute('href')?.slice(1) ?? '');
  const ownText = link.closest<HTMLElement>('.pv-rich-text');
  if (!ownText || !name) return false;

  const selector = `[id="${CSS.escape(name)}"], a[name="${CSS.escape(name)}"]`;
  const target =
    ownText.querySelector<HTMLElement>(selector) ??
    document.querySelector<HTMLElement>(`.pv-rich-text :is(${selector})`) ??
    (name === 'top' ? (ownText.closest<HTMLElement>('ion-content > *') ?? ownText) : undefined);
  if (!target) return false;

  target.scrollIntoView();
  // Moves the focus, so that Tab and screen readers continue from this element.
  if (target.tabIndex < 0) target.tabIndex = -1;
  target.focus({ preventScroll: true });
  return true;
}
