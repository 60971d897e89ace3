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

// Making a formatter costs far more than using one, and an agenda formats hundreds of times at once.
const formatters = new Map<string, Intl.DateTimeFormat>();

/**
 * In the device's language and time zone, not the language chosen in the app, unless given one. Empty for what is no
 * date.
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

/** The pieces of a date, for what is written in an order of its own. */
export function dateParts(
  value: Instant,
  format: Intl.DateTimeFormatOptions,
  language = deviceLanguage(),
): Partial<Record<Intl.DateTimeFormatPartTypes, string>> {
  const parts = new Intl.DateTimeFormat(language, format).formatToParts(toDate(value));
  return Object.fromEntries(parts.map(({ type, value }) => [type, value]));
}

/** "Wed, Dec 30" in English, and in every other language its own way. */
export function formatShortDay(value: Instant): string {
  return formatDate(value, { weekday: 'short', month: 'short', day: 'numeric' }, americanOrDeviceLanguage());
}
