import { formatDate } from '@core/time/format-date';
import { DateTime } from 'luxon';
import type { RondeloRoom } from './rondelo.model';

type RoomTimes = Pick<RondeloRoom, 'start' | 'end' | 'display_start' | 'display_end'>;

const format = (instant: string) =>
  /^en\b/i.test(navigator.language)
    ? DateTime.fromISO(instant).toFormat('dd MMMM @ hh:mm a')
    : formatDate(instant, { day: 'numeric', month: 'long', hour: 'numeric', minute: 'numeric' });

/** When a room is open: a translation key, the times, or the one before the other. */
export function roomTimes({ start, end, display_start, display_end }: RoomTimes): { label?: string; times: string } {
  if (!start && !end) return { label: 'RONDELO_ROOM_WHOLE_EVENT', times: '' };
  const times = [display_start && start, display_end && end].flatMap((time) => (time ? format(time) : [])).join(' - ');
  if (!times || (display_start && display_end)) return { times };
  return { label: display_start ? 'RONDELO_ROOM_STARTS_AT' : 'RONDELO_ROOM_ENDS_AT', times };
}
