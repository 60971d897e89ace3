/**
 * Returns "smooth", unless the user prefers reduced motion. Scripts that set a scroll behaviour must check this
 * preference themselves, because they override the style sheet.
 */
export function preferredScrollBehavior(): ScrollBehavior {
  return matchMedia('(prefers-reduced-motion: reduce)').matches ? 'instant' : 'smooth';
}

/** Scrolls by `distance` pixels in the reading direction. */
export function scrollInlineBy(row: Element, distance: number, behavior = preferredScrollBehavior()): void {
  row.scrollBy({ left: getComputedStyle(row).direction === 'rtl' ? -distance : distance, behavior });
}
