import { startOfLocalDay } from '@core/util/time/local-day';
import { firstDayFromToday } from '../../data/agenda-days';

const ISO_DATE = /^\d{4}-\d\d-\d\d(T|$)/;

/**
 * The day that the address names, or else the next with something on it, or else the earliest. `undefined` if there is
 * none.
 */
export function initialScheduleDay(days: readonly number[], activeDate = ''): number | undefined {
  const named = ISO_DATE.test(activeDate) ? +startOfLocalDay(activeDate) : NaN;
  return Number.isNaN(named) ? (firstDayFromToday(days) ?? days[0]) : named;
}
