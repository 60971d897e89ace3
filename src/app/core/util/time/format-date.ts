import { americanOrDeviceLanguage, deviceLanguage } from '../text/device-language';
import { toDate, type Instant } from './local-day';

const PRESETS = {
  time: { hour: 'numeric', minute: 'numeric' },
  longDate: { weekday: 'long', month: 'long', year: 'numeric', day: 'numeric' },
  shortDate: { weekday: 'long', day: 'numeric', month: 'long' },
  shortDateAndTime: { dateStyle: 'short', timeStyle: 'short', hour12: true },
  dateAndTime: { minute: 'numeric', hour: 'numeric', day: 'numeric', month: 'short', year: 'numeric' },
} satisfies Record<string, Intl.DateTimeFormatOptions>;

export type DateFormat = keyof typeof PRESETS | Intl.DateTimeFormatOptions;

// Cached, because creating a formatter is far slower than using it, and an agenda formats hundreds of dates.
const formatters = new Map<string, Intl.DateTimeFormat>();

/**
 * Formats a date in the device's time zone. Without `language`, uses the device's language, not the app's. Returns ""
 * for an invalid date.
 */
export function formatDate(value: Instant | null | undefined, format: DateFormat = {}, language?: string): string {
  const date = value ? toDate(value) : undefined;
  if (!date || Number.isNaN(date.getTime())) return '';

  const key = (language ?? navigator.language) + JSON.stringify(format);
  const formatter =
    formatters.get(key) ??
    new Intl.DateTimeFormat(language ?? deviceLanguage(), typeof format === 'string' ? PRESETS[format] : format);
  formatters.set(key, formatter);
  return formatter.format(date);
}

/** Returns the parts of a date, for labels that show them in a different order than `Intl` does. */
export function dateParts(
  value: Instant,
  format: Intl.DateTimeFormatOptions,
  language = deviceLanguage(),
): Partial<Record<Intl.DateTimeFormatPartTypes, string>> {
  const parts = new Intl.DateTimeFormat(language, format).formatToParts(toDate(value));
  return Object.fromEntries(parts.map(({ type, value }) => [type, value]));
}

/** Returns "Wed, Dec 30" in English, and the language's own format in others. */
export function formatShortDay(value: Instant): string {
  return formatDate(value, { weekday: 'short', month: 'short', day: 'numeric' }, americanOrDeviceLanguage());
}
