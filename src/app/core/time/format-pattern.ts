import { DateTime } from 'luxon';
import { deviceLanguage } from '../i18n/device-language';
import { formatDate, type DateFormat } from './format-date';

/**
 * By a pattern ("EEE, MMM d"), in the device's language. Where that gives a month no name but a number, the day and the
 * month would run together ("12 30"), so the date is written as the language itself has it.
 */
export function formatPattern(iso: string, pattern: string, otherwise: DateFormat): string {
  const text = DateTime.fromISO(iso).toFormat(pattern, { locale: deviceLanguage() });
  return /\d \d/.test(text) ? formatDate(iso, otherwise) : text;
}
