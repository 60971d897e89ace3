/** Smooth, unless the user has asked for less motion: a behaviour given in script overrides the style sheet's. */
export function gentleScrollBehavior(): ScrollBehavior {
  return matchMedia('(prefers-reduced-motion: reduce)').matches ? 'instant' : 'smooth';
}

/** So many pixels further in the direction of reading. */
export function scrollOnwards(row: Element, distance: number, behavior = gentleScrollBehavior()): void {
  row.scrollBy({ left: getComputedStyle(row).direction === 'rtl' ? -distance : distance, behavior });
}
