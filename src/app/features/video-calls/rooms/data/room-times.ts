import { isEnglishDevice } from '@core/util/text/device-language';
import { dateParts, formatDate } from '@core/util/time/format-date';
import type { RondeloRoom } from './rondelo.model';

type RoomTimes = Pick<RondeloRoom, 'start' | 'end' | 'display_start' | 'display_end'>;

function format(instant: string): string {
  if (!isEnglishDevice())
    return formatDate(instant, { day: 'numeric', month: 'long', hour: 'numeric', minute: 'numeric' });
  const pieces = { day: '2-digit', month: 'long', hour: '2-digit', minute: '2-digit', hour12: true } as const;
  const { day, month, hour, minute, dayPeriod } = dateParts(instant, pieces, 'en-US');
  return `${day} ${month} @ ${hour}:${minute} ${dayPeriod}`;
}

/**
 * Returns a room's opening times as text: a translation key such as the one for "Starts at", formatted times, or both.
 */
export function roomTimes({ start, end, display_start, display_end }: RoomTimes): { label?: string; times: string } {
  if (!start && !end) return { label: 'RONDELO_ROOM_WHOLE_EVENT', times: '' };
  const times = [display_start && start, display_end && end].flatMap((time) => (time ? format(time) : [])).join(' - ');
  if (!times || (display_start && display_end)) return { times };
  return { label: display_start ? 'RONDELO_ROOM_STARTS_AT' : 'RONDELO_ROOM_ENDS_AT', times };
}
