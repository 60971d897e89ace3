import type { TablePage } from '@core/api/http/api.model';

export const PAGE_SIZE = 10;

/** The state of a list that loads its rows in pages. */
export interface OffsetList<Row> {
  rows: Row[];
  loading: boolean;
  /** Whether the latest page failed to load. */
  failed: boolean;
  /**
   * The offset of the next page, from the response's `next` link. 0 if no page is loaded yet, or if the last page is
   * loaded.
   */
  offset: number;
  total: number;
}

interface Keyed {
  id: number;
}

export const EMPTY_LIST: OffsetList<never> = { rows: [], loading: false, failed: false, offset: 0, total: 0 };
export const PAGE_REQUESTED_STATE = { loading: true, failed: false };
export const PAGE_FAILED_STATE = { loading: false, failed: true };

export function hasRow(list: OffsetList<Keyed>, { id }: Keyed): boolean {
  return list.rows.some((row) => row.id === id);
}

/** Appends the page's new rows. Rows that the list already has stay unchanged. */
export function withAddedRows<Row extends Keyed>(list: OffsetList<Row>, page: TablePage<Row>): OffsetList<Row> {
  return {
    rows: [...list.rows, ...page.results.filter((row) => !hasRow(list, row))],
    loading: false,
    failed: false,
    offset: Number(/[?&]offset=(\d+)/.exec(page.next ?? '')?.[1] ?? 0),
    total: page.count,
  };
}

export function withMergedRows<Row extends Keyed>(list: OffsetList<Row>, changed: Row[]): OffsetList<Row> {
  return { ...list, rows: list.rows.map((row) => ({ ...row, ...changed.find(({ id }) => id === row.id) })) };
}

/** Removes the row. Also decrements the next page's offset, because the server's list is now one row shorter. */
export function withoutRow<Row extends Keyed>(list: OffsetList<Row>, id: number): OffsetList<Row> {
  if (!hasRow(list, { id })) return list;
  return {
    ...list,
    rows: list.rows.filter((row) => row.id !== id),
    offset: Math.max(0, list.offset - 1),
    total: list.total - 1,
  };
}
