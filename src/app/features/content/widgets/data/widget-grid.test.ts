import { expect, it } from 'vitest';
import { widgetGrid } from './widget-grid';

const column = (uuid: string, row: string, order: number, flex = 50) => ({
  uuid,
  row,
  order,
  flex,
  icon_image: '',
  overlay_text: '',
  actions: [],
});

it("returns only the module's own tiles, in order, without duplicates or tiles without a width", () => {
  const rows = [
    { uuid: 'lower', widget: 1, order: 2, height: 50 },
    { uuid: 'foreign', widget: 2, order: 0, height: 50 },
    { uuid: 'upper', widget: 1, order: 1, height: '50.9' },
  ];
  const columns = [
    column('right', 'upper', 2),
    column('left', 'upper', 1),
    column('left', 'upper', 3),
    column('flat', 'upper', 0, 0),
    column('wide', 'lower', 0, 100),
    column('other', 'foreign', 0),
  ];

  const lines = widgetGrid(1, rows, columns).map((line) =>
    line.map((tile) => `${tile.column.uuid} ${tile.aspectRatio}`),
  );
  expect(lines).toEqual([['left 100%', 'right 100%'], ['wide 50%']]);
});
