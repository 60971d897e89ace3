import { expect, it } from 'vitest';
import { placeInColumns } from './masonry.directive';

it('puts each item at the top of the shortest column, the first in a tie', () => {
  expect(placeInColumns([100, 40, 50, 10], 2, 10)).toEqual([
    { column: 0, top: 0 },
    { column: 1, top: 0 },
    { column: 1, top: 50 },
    { column: 0, top: 110 },
  ]);
});
