import { toDate, type Instant } from './local-day';

const CLOCK_UNITS = [
  ['hour', 3_600_000],
  ['minute', 60_000],
] as const;

/**
 * Returns the time from `now` to `instant` in the largest unit that fits, rounded toward zero. Negative for the past.
 */
export function relativeTime(instant: Instant, now: Instant): [count: number, unit: Intl.RelativeTimeFormatUnit] {
  const then = toDate(instant);
  const present = toDate(now);
  const [from, to, sign] = then > present ? [present, then, 1] : [then, present, -1];

  const months = wholeMonths(from, to);
  if (months >= 12) return [sign * Math.floor(months / 12), 'year'];
  if (months >= 1) return [sign * months, 'month'];

  const elapsed = to.getTime() - from.getTime();
  // Counts days in local time, so that the change to summer time doesn't lose a day.
  const clockShift = (from.getTimezoneOffset() - to.getTimezoneOffset()) * 60_000;
  const days = Math.floor((elapsed + clockShift) / 86_400_000);
  if (days >= 1) return [sign * days, 'day'];

  const [unit, length] = CLOCK_UNITS.find(([, length]) => elapsed >= length) ?? ['second', 1000];
  // A time that is less than a minute ahead counts as now, because the server's clock may be slightly ahead.
  if (unit === 'second' && then > present) return [-0, unit];
  return [sign * Math.floor(elapsed / length), unit];
}

function wholeMonths(from: Date, to: Date): number {
  const months = (to.getFullYear() - from.getFullYear()) * 12 + to.getMonth() - from.getMonth();
  const placeInMonth = (date: Date) =>
    Date.UTC(2000, 0, date.getDate(), date.getHours(), date.getMinutes(), date.getSeconds());
  return placeInMonth(to) < placeInMonth(from) ? months - 1 : months;
}
