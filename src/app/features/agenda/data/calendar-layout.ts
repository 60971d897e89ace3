const QUARTER_HOUR = 900_000;
const HOUR = 4 * QUARTER_HOUR;

/** From `start` up to, but not at, `end`; in milliseconds since the epoch. */
export interface Span {
  start: number;
  end: number;
}

/** A place in one column of the calendar, in percent of the column's width and of the span's height. */
export interface CalendarItemPosition<Item> {
  item: Item;
  left: number;
  width: number;
  top: number;
  height: number;
}

export interface CalendarHour {
  start: number;
  hasClash: boolean;
}

interface Placed<Item> extends Span {
  item: Item;
  lane: number;
}

export function percentOf({ start, end }: Span, instant: number): number {
  return ((instant - start) / (end - start)) * 100;
}

/** Sets overlapping items side by side, each as wide as its neighbours allow. The result is in order of start. */
export function getItemPositions<Item extends Span>(items: readonly Item[], span: Span): CalendarItemPosition<Item>[] {
  if (!(span.end > span.start)) throw new Error('Calendar end time must be after calendar start time.');

  return buildOverlapGroups(items, span).flatMap((lanes) =>
    lanes
      .flat()
      .sort((a, b) => a.start - b.start)
      .map((placed) => {
        const blocked = lanes.findIndex((lane, index) => index > placed.lane && lane.some(overlapsWith(placed)));
        const top = percentOf(span, placed.start);
        return {
          item: placed.item,
          left: (placed.lane / lanes.length) * 100,
          width: (((blocked < 0 ? lanes.length : blocked) - placed.lane) / lanes.length) * 100,
          top,
          height: percentOf(span, placed.end) - top,
        };
      }),
  );
}

/**
 * One row for each real hour, so 23 or 25 on the days when the clocks change. Looks for clashes at every quarter of an
 * hour.
 */
export function getHours(span: Span, items: readonly Span[]): CalendarHour[] {
  const clashAt = (instant: number) => items.filter(({ start, end }) => start < instant && end > instant).length > 1;
  return Array.from({ length: Math.ceil((span.end - span.start) / HOUR) }, (_, index) => {
    const start = span.start + index * HOUR;
    return { start, hasClash: [0, 1, 2, 3].some((quarter) => clashAt(start + quarter * QUARTER_HOUR)) };
  });
}

/**
 * Groups the items that overlap, directly or through others. Each group is spread over as few lanes, side by side, as
 * it needs.
 */
function buildOverlapGroups<Item extends Span>(items: readonly Item[], span: Span): Placed<Item>[][][] {
  const groups: Placed<Item>[][][] = [];
  let lanes: Placed<Item>[][] = [];
  let groupEnd = -Infinity;

  for (const item of items.toSorted((a, b) => a.start - b.start)) {
    const start = Math.max(item.start, span.start);
    // Anything shorter than a quarter of an hour would be too low to read or tap.
    const end = Math.max(Math.min(item.end, span.end) || start, start + QUARTER_HOUR);
    if (start >= groupEnd) groups.push((lanes = []));
    groupEnd = Math.max(groupEnd, end);

    const free = lanes.findIndex((lane) => (lane.at(-1)?.end ?? start) <= start);
    const lane = free < 0 ? lanes.length : free;
    (lanes[lane] ??= []).push({ item, start, end, lane });
  }
  return groups;
}

function overlapsWith({ start, end }: Span): (other: Span) => boolean {
  return (other) => other.start < end && other.end > start;
}
