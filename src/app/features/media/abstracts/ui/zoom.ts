export const MINIMUM_ZOOM = 1;
export const MAXIMUM_ZOOM = 5;

/** A pinch can leave any scale, so a step from there may overshoot. */
export function clampZoom(scale: number): number {
  return Math.min(MAXIMUM_ZOOM, Math.max(MINIMUM_ZOOM, scale));
}
