import { expect, it } from 'vitest';
import { placeInColumns } from './masonry.directive';

it('places each item in the shortest column, or in the first of equally short columns', () => {
  expect(placeInColumns([100, 40, 50, 10], 2, 10)).toEqual([
    { column: 0, top: 0 },
    { column: 1, top: 0 },
    { column: 1, top: 50 },
    { column: 0, top: 110 },
  ]);
});
