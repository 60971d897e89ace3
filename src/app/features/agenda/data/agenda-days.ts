import { startOfLocalDay } from '@core/util/time/local-day';

const HALF_A_DAY_MS = 12 * 60 * 60 * 1000;

/** Returns the start of each local day that contains any of `times`, in ascending order. Skips invalid times. */
export function localDaysOf(times: readonly string[]): number[] {
  const days = new Set([...new Set(times)].map((time) => +startOfLocalDay(time)));
  return [...days].filter(Number.isFinite).sort((a, b) => a - b);
}

export function firstDayFromToday(days: readonly number[]): number | undefined {
  const today = +startOfLocalDay(Date.now());
  return days.find((day) => day >= today);
}

/**
 * Returns the requested day if `days` contains it, otherwise the first day that isn't in the past, otherwise the last
 * day. Allows a difference of 12 hours, because a link from another time zone contains midnight in that time zone.
 */
export function initialDay(days: readonly number[], requested = NaN): number | undefined {
  const isRequested = (day: number) => Math.abs(day - requested) <= HALF_A_DAY_MS;
  return days.find(isRequested) ?? firstDayFromToday(days) ?? days.at(-1);
}

/** Returns the start of the day and the start of the next day, in ISO format. */
export function dayRange(day: number): [start: string, end: string] {
  return [new Date(day).toISOString(), startOfLocalDay(day, 1).toISOString()];
}
