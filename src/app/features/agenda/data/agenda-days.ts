import { startOfLocalDay } from '@core/time/local-day';

const HALF_A_DAY_MS = 12 * 60 * 60 * 1000;

/** The starts of the local days on which the times lie, ascending. A text that is no time is left out. */
export function localDaysOf(times: readonly string[]): number[] {
  const days = new Set([...new Set(times)].map((time) => +startOfLocalDay(time)));
  return [...days].filter(Number.isFinite).sort((a, b) => a - b);
}

export function firstDayFromToday(days: readonly number[]): number | undefined {
  const today = +startOfLocalDay(Date.now());
  return days.find((day) => day >= today);
}

/**
 * The wanted day if it is one of them, or else the first one from today on, or else the last. A link that was shared in
 * another time zone names the day by the midnight there.
 */
export function initialDay(days: readonly number[], wanted = NaN): number | undefined {
  const isWanted = (day: number) => Math.abs(day - wanted) <= HALF_A_DAY_MS;
  return days.find(isWanted) ?? firstDayFromToday(days) ?? days.at(-1);
}

/** The day's start and the next day's, as texts for the server. */
export function dayRange(day: number): [start: string, end: string] {
  return [new Date(day).toISOString(), startOfLocalDay(day, 1).toISOString()];
}
