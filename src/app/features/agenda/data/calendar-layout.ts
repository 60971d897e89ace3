const QUARTER_HOUR = 900_000;
const HOUR = 4 * QUARTER_HOUR;

/** A time span from `start` (inclusive) to `end` (exclusive), in milliseconds since the epoch. */
export interface TimeSpan {
  start: number;
  end: number;
}

/** A position within a column of the calendar, in percent of the column's width and height. */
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

interface PositionedItem<Item> extends TimeSpan {
  item: Item;
  lane: number;
}

export function percentOf({ start, end }: TimeSpan, instant: number): number {
  return ((instant - start) / (end - start)) * 100;
}

/** Places overlapping items next to each other, each as wide as its neighbours allow. Sorts the result by start. */
export function getItemPositions<Item extends TimeSpan>(
  items: readonly Item[],
  span: TimeSpan,
): CalendarItemPosition<Item>[] {
  if (!(span.end > span.start)) throw new Error('Calendar end time must be after calendar start time.');

  return buildOverlapGroups(items, span).flatMap((lanes) =>
    lanes
      .flat()
      .sort((a, b) => a.start - b.start)
      .map((positioned) => {
        const blockedLane = lanes.findIndex(
          (lane, index) => index > positioned.lane && lane.some(overlapsWith(positioned)),
        );
        const top = percentOf(span, positioned.start);
        return {
          item: positioned.item,
          left: (positioned.lane / lanes.length) * 100,
          width: (((blockedLane < 0 ? lanes.length : blockedLane) - positioned.lane) / lanes.length) * 100,
          top,
          height: percentOf(span, positioned.end) - top,
        };
      }),
  );
}

/**
 * Returns an entry for each hour of the day, which has 23 or 25 hours when the clocks change. An hour has a clash if
 * items overlap at minute 0, 15, 30 or 45.
 */
export function getHours(span: TimeSpan, items: readonly TimeSpan[]): CalendarHour[] {
  const clashAt = (instant: number) => items.filter(({ start, end }) => start < instant && end > instant).length > 1;
  return Array.from({ length: Math.ceil((span.end - span.start) / HOUR) }, (_, index) => {
    const start = span.start + index * HOUR;
    return { start, hasClash: [0, 1, 2, 3].some((quarter) => clashAt(start + quarter * QUARTER_HOUR)) };
  });
}

/**
 * Groups the items that overlap, directly or through other items, and distributes each group over as few parallel lanes
 * as possible.
 */
function buildOverlapGroups<Item extends TimeSpan>(items: readonly Item[], span: TimeSpan): PositionedItem<Item>[][][] {
  const groups: PositionedItem<Item>[][][] = [];
  let lanes: PositionedItem<Item>[][] = [];
  let groupEnd = -Infinity;

  for (const item of items.toSorted((a, b) => a.start - b.start)) {
    const start = Math.max(item.start, span.start);
    // Extends short items to 15 minutes, because they would otherwise be too small to read or tap.
    const end = Math.max(Math.min(item.end, span.end) || start, start + QUARTER_HOUR);
    if (start >= groupEnd) groups.push((lanes = []));
    groupEnd = Math.max(groupEnd, end);

    const freeLane = lanes.findIndex((lane) => (lane.at(-1)?.end ?? start) <= start);
    const lane = freeLane < 0 ? lanes.length : freeLane;
    (lanes[lane] ??= []).push({ item, start, end, lane });
  }
  return groups;
}

function overlapsWith({ start, end }: TimeSpan): (other: TimeSpan) => boolean {
  return (other) => other.start < end && other.end > start;
}
