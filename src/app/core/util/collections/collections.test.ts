import { describe, expect, it } from 'vitest';
import { filterItemsByTerm } from './filter-items';
import { isDeepEqual } from './is-deep-equal';

const items = [
  { id: 3, name: 'Beta', floor: 10 },
  { id: 7, name: 'alpha', floor: 10 },
  { id: 9, name: null, floor: 2 },
];
const ids = (rows: { id: number }[]) => rows.map(({ id }) => id);

describe('collections', () => {
  it.each([
    ['', [3, 7, 9]],
    ['BET', [3]],
    ['10', [3, 7]],
    ['null', []],
  ])('filters by "%s"', (term, expected) => {
    expect(ids(filterItemsByTerm(items, term, ['name', 'floor']))).toEqual(expected);
  });

  it.each([
    [{ a: [1, { b: NaN }] }, { a: [1, { b: NaN }] }, true],
    [{ a: 1 }, { a: 1, b: 2 }, false],
    [{ a: undefined }, { b: undefined }, false],
    [[], {}, false],
  ])('compares %j with %j', (a, b, equal) => {
    expect(isDeepEqual(a, b)).toBe(equal);
  });
});
