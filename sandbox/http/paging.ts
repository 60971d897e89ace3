import type { CursorPage, TablePage } from '@core/api/http/api.model';
import { throwHttpError } from './requests';

interface RequestContext {
  req: { url: string };
}

function wholeNumber(url: URL, name: string, fallback: number): number {
  const text = url.searchParams.get(name);
  if (text === null) return fallback;
  return /^\d+$/.test(text) ? Number(text) : throwHttpError(400, { [name]: ['Expected a whole number.'] });
}

function withParameter(url: URL, name: string, value: string | number): string {
  const newUrl = new URL(url);
  newUrl.searchParams.set(name, String(value));
  return newUrl.href;
}

/** Returns the page that the query's `offset` and `limit` select. */
export function tablePage<Row>(c: RequestContext, rows: readonly Row[], defaultLimit = 20): TablePage<Row> {
  const url = new URL(c.req.url);
  const offset = wholeNumber(url, 'offset', 0);
  const limit = wholeNumber(url, 'limit', defaultLimit);
  return {
    count: rows.length,
    next: offset + limit < rows.length ? withParameter(url, 'offset', offset + limit) : null,
    previous: offset > 0 ? withParameter(url, 'offset', Math.max(0, offset - limit)) : null,
    results: rows.slice(offset, offset + limit),
  };
}

/**
 * Returns up to `size` rows before or after the row whose id is in the query's `cursor`. Unlike an offset, a cursor
 * keeps its position when rows are added.
 */
export function cursorPage<Row extends { id: number | string }>(
  c: RequestContext,
  rows: readonly Row[],
  size: number,
): CursorPage<Row> {
  const url = new URL(c.req.url);
  const [side, id] = url.searchParams.get('cursor')?.split('~') ?? [];
  const cursorIndex = rows.findIndex((row) => String(row.id) === id);
  if (side && cursorIndex < 0) throwHttpError(404, 'Invalid cursor.');
  const start = side === 'before' ? Math.max(0, cursorIndex - size) : cursorIndex + 1;
  const end = side === 'before' ? cursorIndex : start + size;
  const results = rows.slice(start, end);
  const first = results[0];
  const last = results.at(-1);
  return {
    next: last && end < rows.length ? withParameter(url, 'cursor', `after~${last.id}`) : null,
    previous: first && start > 0 ? withParameter(url, 'cursor', `before~${first.id}`) : null,
    results,
  };
}

/** Returns the rows that contain every word of the search term. Searches only the values that `textsOf` returns. */
export function filterBySearchTerm<Row>(
  rows: readonly Row[],
  term: string | undefined,
  textsOf: (row: Row) => unknown[],
): Row[] {
  const words = (term ?? '').toLowerCase().split(/\s+/);
  return rows.filter((row) => {
    const text = textsOf(row).join(' ').toLowerCase();
    return words.every((word) => text.includes(word));
  });
}
