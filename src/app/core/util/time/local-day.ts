// A local day has 23 to 25 hours, so never add 24 hours to get the next day.

/** An ISO string, milliseconds since the epoch, or a date. */
export type Instant = string | number | Date;

/** A date without a time ("2027-03-28") means local midnight, where `new Date` would read it as UTC. */
export function toDate(instant: Instant): Date {
  return new Date(typeof instant === 'string' && /^\d{4}-\d\d-\d\d$/.test(instant) ? `${instant}T00:00` : instant);
}

/** Returns the midnight at which the instant's day starts or, with `daysLater`, the midnight that many days later. */
export function startOfLocalDay(instant: Instant, daysLater = 0): Date {
  const date = toDate(instant);
  date.setDate(date.getDate() + daysLater);
  date.setHours(0, 0, 0, 0);
  return date;
}

/** Returns a key such as "2027-03-28", which sorts by date. `toDate` converts it back. */
export function localDayKey(instant: Instant): string {
  const date = toDate(instant);
  return [date.getFullYear(), date.getMonth() + 1, date.getDate()]
    .map((part, index) => String(part).padStart(index === 0 ? 4 : 2, '0'))
    .join('-');
}

export function isSameLocalDay(a: Instant, b: Instant): boolean {
  return localDayKey(a) === localDayKey(b);
}
