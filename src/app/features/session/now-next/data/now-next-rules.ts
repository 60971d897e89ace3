import type { ScheduledItem } from '@features/agenda/personal-agenda/data/scheduled-item.model';
import type { NowNextResponse } from './now-next.model';

const IMMINENT_MS = 5 * 60_000;

export type NextItemStatus = 'upcoming' | 'in progress' | 'ended';

/**
 * Returns a single item if it is clear what comes next for the user: the only item in their schedule, or the only item
 * that starts within five minutes. Otherwise, returns all items, from which the user chooses.
 */
export function getNextItems(response: NowNextResponse, now: number): ScheduledItem[] {
  const notEnded = (items: ScheduledItem[]) => items.filter((item) => nextItemStatus(item, now) !== 'ended');
  const own = notEnded(response.scheduled_items);
  const sessions = notEnded(response.sessions);
  const imminent = (items: ScheduledItem[]) => items.filter(({ start }) => Date.parse(start) - now <= IMMINENT_MS);
  if (own.length === 1) return own;
  const soonest = imminent(own).length > 0 ? imminent(own) : imminent(sessions);
  return soonest.length === 1 ? soonest : [...own, ...sessions];
}

export function nextItemStatus({ start, end }: Pick<ScheduledItem, 'start' | 'end'>, now: number): NextItemStatus {
  if (now < Date.parse(start)) return 'upcoming';
  return now < Date.parse(end) ? 'in progress' : 'ended';
}
