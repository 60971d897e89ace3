import { uniqueItems } from '@core/util/collections/unique-items';
import type { WidgetColumn, WidgetRow } from './widget.model';

const byOrder = (a: { order: number }, b: { order: number }) => a.order - b.order;

/** Returns the tiles of one module, row by row. `rows` and `columns` contain the tiles of all modules of the event. */
export function widgetGrid(moduleId: number | null, rows: readonly WidgetRow[], columns: readonly WidgetColumn[]) {
  const ownRows = rows.filter(({ widget }) => widget === moduleId).sort(byOrder);
  const ownColumns = uniqueItems(
    columns.filter(({ row, flex }) => flex > 0 && ownRows.some(({ uuid }) => uuid === row)).sort(byOrder),
    (a, b) => a.uuid === b.uuid,
  );
  return ownRows.map(({ uuid, height }) =>
    ownColumns
      .filter(({ row }) => row === uuid)
      .map((column) => ({ column, aspectRatio: `${(parseInt(String(height), 10) / column.flex) * 100}%` })),
  );
}
