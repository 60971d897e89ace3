export const MINIMUM_ZOOM = 1;
export const MAXIMUM_ZOOM = 5;

/** Keeps a scale within the limits. A pinch may leave one such as 4.5, from where a whole step would go too far. */
export function clampZoom(scale: number): number {
  return Math.min(MAXIMUM_ZOOM, Math.max(MINIMUM_ZOOM, scale));
}
