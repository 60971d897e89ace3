import { afterEach, describe, expect, it, vi } from 'vitest';
import { clockText } from './clock-text';
import { formatDate, formatShortDay } from './format-date';
import { localDayKey, startOfLocalDay, toDate } from './local-day';
import { relativeTime } from './relative-time';

const LANGUAGES =
  'ar bg cs de en en-US en-US@posix es es-419 fi fr hi hu id it ja ko ms nb nl pl pt ro ru sk sv th tr zh-Hans zh-Hant'.split(
    ' ',
  );

describe('in every language', () => {
  const at = '2026-12-30T13:05';
  const read = (language: string) => {
    vi.spyOn(navigator, 'language', 'get').mockReturnValue(language);
    return [
      formatShortDay(at),
      formatDate(at, { month: 'long', day: 'numeric', hour: 'numeric', minute: 'numeric' }),
      formatDate(at, 'longDate'),
      formatDate(at, 'shortDate'),
      formatDate(at, 'shortDateAndTime'),
      formatDate(at, 'dateAndTime'),
      formatDate(at, { dateStyle: 'long' }),
      formatDate(at, { day: 'numeric', month: 'short' }),
    ];
  };

  afterEach(() => vi.restoreAllMocks());

  it.each(LANGUAGES)('%s: a date names the month, or separates its number from the day', (language) => {
    const bareNumbers = /\b(12 30|30 12)\b/;
    expect(read(language).filter((text) => !text.includes('30') || bareNumbers.test(text))).toEqual([]);
  });

  it.each([
    ['en-GB', 'Wed, Dec 30'],
    ['de', 'Mi., 30. Dez.'],
    ['fr', 'mer. 30 déc.'],
    ['tr', '30 Ara Çar'],
    ['ja', '12月30日(水)'],
  ])('%s: formatShortDay returns "%s"', (language, text) => {
    expect(read(language)[0]).toBe(text);
  });
});

describe('time', () => {
  it.each([
    ['2026-06-10T11:59:59.500', '2026-06-10T12:00', [-0, 'second']],
    ['2026-06-10T12:00:05', '2026-06-10T12:00', [-0, 'second']],
    ['2026-06-10T10:30', '2026-06-10T12:00', [-1, 'hour']],
    ['2026-06-10T11:00:01', '2026-06-10T12:00', [-59, 'minute']],
    ['2026-06-12T00:00', '2026-06-10T12:00', [1, 'day']],
    ['2026-05-10T12:01', '2026-06-10T12:00', [-30, 'day']],
    ['2026-02-01T12:00', '2026-03-01T12:00', [-1, 'month']],
    ['2025-06-11T12:00', '2026-06-10T12:00', [-11, 'month']],
    ['2028-07-01T12:00', '2026-06-10T12:00', [2, 'year']],
  ])('measures %s from %s', (instant, now, expected) => {
    expect(relativeTime(instant, now)).toEqual(expected);
  });

  it('parses a date without a time as a local day, and adds a day at the end of a year', () => {
    expect(toDate('2026-12-31')).toEqual(new Date(2026, 11, 31));
    expect(startOfLocalDay('2026-12-31T23:30', 1)).toEqual(new Date(2027, 0, 1));
    // A date field returns a year such as 0026 if the user has typed only a part of the year.
    expect(localDayKey(startOfLocalDay('0026-12-31', 1))).toBe('0027-01-01');
    expect(localDayKey(new Date(2027, 0, 1, 0, 5))).toBe('2027-01-01');
  });

  it('clockText lets the first number exceed 59', () => {
    expect([245, 3600].map(clockText)).toEqual(['04:05', '60:00']);
  });

  it('formats a date, and returns an empty text for an invalid date', () => {
    expect(formatDate('2026-06-10T15:05', 'shortDateAndTime')).toMatch(/3:05/);
    expect([null, '', 'soon'].map((value) => formatDate(value, 'time'))).toEqual(['', '', '']);
  });
});
