import { formatDate } from '@core/util/time/format-date';
import { isSameLocalDay } from '@core/util/time/local-day';

const LONG = { weekday: 'long', month: 'long', day: 'numeric', hour: 'numeric', minute: 'numeric' } as const;

interface SessionTimes {
  start?: string | null;
  end?: string | null;
  hideStart?: boolean;
  hideEnd?: boolean;
}

/**
 * Returns the start and the end as text. Returns only the end if the start is hidden. The caller must then label the
 * text as the end, for example with "until".
 */
export function sessionDateText({ start, end, hideStart, hideEnd }: SessionTimes): string {
  if (!start || !end || (hideStart && hideEnd)) return '';
  if (hideStart) return formatDate(end, LONG);
  if (hideEnd) return formatDate(start, LONG);
  return `${formatDate(start, LONG)} - ${formatDate(end, isSameLocalDay(start, end) ? 'time' : LONG)}`;
}
