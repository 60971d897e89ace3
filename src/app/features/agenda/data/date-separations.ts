import { startOfLocalDay } from '@core/util/time/local-day';
import type { SessionWithExpanded } from './session.model';

/** One day of a list. Only search results span several days. */
export interface DateSeparation {
  date: number;
  sessions: SessionWithExpanded[];
}

/** The sessions must be sorted by start. */
export function separateByDate(sessions: readonly SessionWithExpanded[]): DateSeparation[] {
  const days: DateSeparation[] = [];
  let dayEnd = -Infinity;
  for (const session of sessions) {
    if (days.length === 0 || Date.parse(session.slim.start) >= dayEnd) {
      const date = +startOfLocalDay(session.slim.start);
      dayEnd = +startOfLocalDay(date, 1);
      days.push({ date, sessions: [] });
    }
    days.at(-1)?.sessions.push(session);
  }
  return days;
}
