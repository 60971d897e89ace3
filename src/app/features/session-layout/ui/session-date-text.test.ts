import { expect, it } from 'vitest';
import { sessionDateText } from './session-date-text';

const may = (day: number, hour: number) => new Date(2030, 4, day, hour).toISOString();
const morning = { start: may(1, 9), end: may(1, 11) };

it.each([
  [morning, /^Wednesday.*9:00.* - 11:00/],
  [{ start: may(1, 22), end: may(2, 1) }, /^Wednesday.* - Thursday/],
  [{ ...morning, hideStart: true }, /^Wednesday[^-]*11:00[^-]*$/],
  [{ ...morning, hideEnd: true }, /^Wednesday[^-]*9:00[^-]*$/],
  [{ ...morning, hideStart: true, hideEnd: true }, /^$/],
  [{ start: morning.start }, /^$/],
])('formats the times %j as %s', (times, text) => {
  expect(sessionDateText(times)).toMatch(text);
});
