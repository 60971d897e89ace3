/** Smooth, unless the user has asked for less motion: a behaviour given in script overrides the style sheet's. */
export function gentleScrollBehavior(): ScrollBehavior {
  return matchMedia('(prefers-reduced-motion: reduce)').matches ? 'instant' : 'smooth';
}
