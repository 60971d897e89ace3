import type { ScheduledItem } from '@features/agenda/personal-agenda/data/scheduled-item.model';
import { describe, expect, it } from 'vitest';
import { getNextItems, nextItemStatus } from './now-next-rules';

const inMinutes = (minutes: number) => new Date(minutes * 60_000).toISOString();
const starting = (minutes: number[]) => minutes.map((minute) => ({ start: inMinutes(minute) }) as ScheduledItem);

describe('the next item', () => {
  it.each([
    [[], [], []],
    [[50], [1, 2], [50]],
    [[5, 20], [3], [5]],
    [[2, 4], [3], [2, 4, 3]],
    [[20, 40], [3, 30], [3]],
    [
      [20, 40],
      [10, 50],
      [20, 40, 10, 50],
    ],
    [[], [50], [50]],
  ])('with own items in %j minutes and sessions in %j, is one of %j', (own, sessions, offered) => {
    expect(getNextItems({ scheduled_items: starting(own), sessions: starting(sessions) }, 0)).toEqual(
      starting(offered),
    );
  });

  it('is in progress from exactly its start until its end', () => {
    const statuses = [-1, 0, 60_000].map((now) => nextItemStatus({ start: inMinutes(0), end: inMinutes(1) }, now));
    expect(statuses).toEqual(['upcoming', 'in progress', 'ended']);
  });
});
