export const MINIMUM_ZOOM = 1;
export const MAXIMUM_ZOOM = 5;

/** Limits a scale to the allowed range. After a pinch to 4.5, for example, a step of 1 would exceed the maximum. */
export function clampZoom(scale: number): number {
  return Math.min(MAXIMUM_ZOOM, Math.max(MINIMUM_ZOOM, scale));
}
