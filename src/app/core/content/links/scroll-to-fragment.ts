import { safeDecodeUriComponent } from './safe-decode-uri-component';

/**
 * Follows "#parking" to that element of an organiser's page, which may be in several pieces. Tells whether there is
 * one: the app's own "#" links are buttons, and an organiser's plain "#" may stand inside one.
 */
export function scrollToFragment(link: Element): boolean {
  const name = safeDecodeUriComponent(link.getAttribute('href')?.slice(1) ?? '');
  const own = link.closest<HTMLElement>('.pv-rich-text');
  if (!own || !name) return false;

  const selector = `[id="${CSS.escape(name)}"], a[name="${CSS.escape(name)}"]`;
  const target =
    own.querySelector<HTMLElement>(selector) ??
    document.querySelector<HTMLElement>(`.pv-rich-text :is(${selector})`) ??
    (name === 'top' ? (own.closest<HTMLElement>('ion-content > *') ?? own) : undefined);
  if (!target) return false;

  target.scrollIntoView();
  // Tab and the screen reader go on from there.
  if (target.tabIndex < 0) target.tabIndex = -1;
  target.focus({ preventScroll: true });
  return true;
}
