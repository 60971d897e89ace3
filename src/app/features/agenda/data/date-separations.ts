import { startOfLocalDay } from '@core/time/local-day';
import type { SessionWithExpanded } from './session.model';

/** One day of a list. Only a search finds more than one. */
export interface DateSeparation {
  date: number;
  today: boolean;
  sessions: SessionWithExpanded[];
}

/** The sessions are in order of start. */
export function separateByDate(sessions: readonly SessionWithExpanded[]): DateSeparation[] {
  const today = +startOfLocalDay(Date.now());
  const days: DateSeparation[] = [];
  for (const session of sessions) {
    const date = +startOfLocalDay(session.slim.start);
    if (days.at(-1)?.date !== date) days.push({ date, today: date === today, sessions: [] });
    days.at(-1)?.sessions.push(session);
  }
  return days;
}
