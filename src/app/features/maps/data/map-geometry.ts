import type { Pindrop, Size } from './map.model';

// An image map uses flat, non-geographic coordinates: the origin is the image's centre, y grows upwards, and a unit is
// a pixel at zoom 0.
type Point = [y: number, x: number];

const LONGER_SIDE = 100;

/** The bounds that show any image in full, with a margin. */
export const WHOLE_MAP: [Point, Point] = [
  [-55, -55],
  [55, 55],
];

export function calculateMapSize({ width, height }: Size): Size {
  if (width === height) return { width: LONGER_SIDE, height: LONGER_SIDE };
  const longer = Math.max(width, height);
  return { width: (width * LONGER_SIDE) / longer, height: (height * LONGER_SIDE) / longer };
}

export function imageBounds({ width, height }: Size): [Point, Point] {
  return [
    [-height / 2, -width / 2],
    [height / 2, width / 2],
  ];
}

/** Returns `undefined` for a pin without a position. */
export function pinPoint({ x, y }: Pick<Pindrop, 'x' | 'y'>, { width, height }: Size): Point | undefined {
  const point: Point = [height / 2 - (parseFloat(y) / 100) * height, (parseFloat(x) / 100) * width - width / 2];
  return point.every(Number.isFinite) ? point : undefined;
}
