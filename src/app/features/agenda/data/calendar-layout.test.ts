import { describe, expect, it } from 'vitest';
import { getHours, getItemPositions } from './calendar-layout';

const MINUTE = 60_000;
const DAY = { start: 0, end: 24 * 60 * MINUTE };

function spans(text: string) {
  const instant = (time = '') => (Number(time.slice(0, -3)) * 60 + Number(time.slice(-2))) * MINUTE;
  return text.split(' ').map((span) => ({ start: instant(span.split('–')[0]), end: instant(span.split('–')[1]) }));
}

describe('getItemPositions', () => {
  // The expected positions are "left+width" in percent, in the order of the items.
  it.each([
    ['overlapping items share the width', '9:00–10:00 9:30–10:30', '0+50 50+50'],
    ['consecutive items have the full width', '9:00–10:00 10:00–11:00', '0+100 0+100'],
    ['a lane is reused once it is free', '10:00–11:00 9:00–10:00 9:30–10:30', '0+50 0+50 50+50'],
    ['short items overlap if their minimum heights do', '9:00–9:05 9:10–9:12', '0+50 50+50'],
    ['an item spans free lanes', '9:00–12:00 9:00–10:00 9:00–10:00 10:30–11:00', '0+33 33+33 67+33 33+67'],
  ])('%s', (_, text, expected) => {
    const items = spans(text);
    const positions = new Map(getItemPositions(items, DAY).map((position) => [position.item, position]));
    const actual = items.map(
      (item) => `${positions.get(item)?.left.toFixed()}+${positions.get(item)?.width.toFixed()}`,
    );
    expect(actual.join(' ')).toBe(expected);
  });

  it.each([
    ['an item from the day before starts at midnight', '-2:00–1:00', 0, 60],
    ['an item into the next day ends at midnight', '23:00–26:00', 23 * 60, 60],
    ['an item of five minutes is as high as one of 15', '9:00–9:05', 9 * 60, 15],
    ['an item that ends before it starts is as high as one of 15 minutes', '9:00–8:00', 9 * 60, 15],
  ])('%s', (_, text, top, height) => {
    const [position] = getItemPositions(spans(text), DAY);
    expect(position?.top).toBeCloseTo(top / 14.4);
    expect(position?.height).toBeCloseTo(height / 14.4);
  });
});

describe('getHours', () => {
  it.each([
    ['10:00–11:00 10:10–10:40', [10]],
    ['9:00–12:00 9:50–11:10', [10, 11]],
    ['9:05–9:10 9:05–9:10', []],
    ['9:00–10:00 10:00–11:00', []],
  ])('finds the clashes of %s', (text, expected) => {
    expect(getHours(DAY, spans(text)).flatMap(({ hasClash }, hour) => (hasClash ? hour : []))).toEqual(expected);
  });
});
