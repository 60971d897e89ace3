/** Smooth, unless the user has asked for less motion: a behaviour given in script overrides the style sheet's. */
export function preferredScrollBehavior(): ScrollBehavior {
  return matchMedia('(prefers-reduced-motion: reduce)').matches ? 'instant' : 'smooth';
}

/** So many pixels further in the direction of reading. */
export function scrollInlineBy(row: Element, distance: number, behavior = preferredScrollBehavior()): void {
  row.scrollBy({ left: getComputedStyle(row).direction === 'rtl' ? -distance : distance, behavior });
}
