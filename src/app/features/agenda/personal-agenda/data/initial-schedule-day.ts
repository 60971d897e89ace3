import { startOfLocalDay } from '@core/util/time/local-day';
import { firstDayFromToday } from '../../data/agenda-days';

const ISO_DATE = /^\d{4}-\d\d-\d\d(T|$)/;

/**
 * Returns the day in the URL. If the URL contains no valid day, returns the first of `days` that isn't in the past. If
 * there is no such day, returns the first of `days`, if any.
 */
export function initialScheduleDay(days: readonly number[], activeDate = ''): number | undefined {
  const requestedDay = ISO_DATE.test(activeDate) ? +startOfLocalDay(activeDate) : NaN;
  return Number.isNaN(requestedDay) ? (firstDayFromToday(days) ?? days[0]) : requestedDay;
}
