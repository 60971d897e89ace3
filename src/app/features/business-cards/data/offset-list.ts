import type { TablePage } from '@core/api/http/api.model';

export const PAGE_SIZE = 10;

/** All pages so far of a long list, for a slice to hold. It follows the server's `next` links. */
export interface OffsetList<Row> {
  /** In the order in which they arrived. */
  rows: Row[];
  loading: boolean;
  /** The latest page did not come. */
  failed: boolean;
  /** Where the next page begins: 0 at the start, and when there is no other page. */
  offset: number;
  total: number;
}

interface Keyed {
  id: number;
}

export const EMPTY_LIST: OffsetList<never> = { rows: [], loading: false, failed: false, offset: 0, total: 0 };
export const PAGE_REQUESTED = { loading: true, failed: false };
export const PAGE_FAILED = { loading: false, failed: true };

export function holds(list: OffsetList<Keyed>, { id }: Keyed): boolean {
  return list.rows.some((row) => row.id === id);
}

/** Adds the rows that are new; those already held stay as they are. */
export function rowsAdded<Row extends Keyed>(list: OffsetList<Row>, page: TablePage<Row>): OffsetList<Row> {
  return {
    rows: [...list.rows, ...page.results.filter((row) => !holds(list, row))],
    loading: false,
    failed: false,
    offset: Number(/[?&]offset=(\d+)/.exec(page.next ?? '')?.[1] ?? 0),
    total: page.count,
  };
}

export function rowsMerged<Row extends Keyed>(list: OffsetList<Row>, changed: Row[]): OffsetList<Row> {
  return { ...list, rows: list.rows.map((row) => ({ ...row, ...changed.find(({ id }) => id === row.id) })) };
}

/** The server's list has closed up too, so the next page starts one row earlier. */
export function rowRemoved<Row extends Keyed>(list: OffsetList<Row>, id: number): OffsetList<Row> {
  if (!holds(list, { id })) return list;
  return {
    ...list,
    rows: list.rows.filter((row) => row.id !== id),
    offset: Math.max(0, list.offset - 1),
    total: list.total - 1,
  };
}
