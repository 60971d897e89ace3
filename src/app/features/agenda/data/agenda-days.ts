import { startOfLocalDay } from '@core/time/local-day';

/** The starts of the local days on which the times lie, ascending. A text that is no time is left out. */
export function localDaysOf(times: readonly string[]): number[] {
  const days = new Set([...new Set(times)].map((time) => +startOfLocalDay(time)));
  return [...days].filter(Number.isFinite).sort((a, b) => a - b);
}

export function firstDayFromToday(days: readonly number[]): number | undefined {
  const today = +startOfLocalDay(Date.now());
  return days.find((day) => day >= today);
}

/** The wanted day if it is one of them, or else the first one from today on, or else the last. */
export function initialDay(days: readonly number[], wanted?: number): number | undefined {
  return days.find((day) => day === wanted) ?? firstDayFromToday(days) ?? days.at(-1);
}

/** The day's start and the next day's, as texts for the server. */
export function dayRange(day: number): [start: string, end: string] {
  return [new Date(day).toISOString(), startOfLocalDay(day, 1).toISOString()];
}
