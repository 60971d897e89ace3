import type { CursorPage } from '@core/api/http/api.model';
import { of, switchMap, type Observable } from 'rxjs';

export type ScrollPosition = 'top' | 'bottom';

/** A list that is read again in place notes where each page came from. */
type WindowPage<Row> = CursorPage<Row> & { currentUrl?: string };

/**
 * A few consecutive pages of a long list, for a slice to hold. The window moves only when a page has arrived,
 * so a failed or abandoned fetch leaves no hole and the next scroll asks for the same page.
 */
export interface PageWindow<Row> {
  /** The number of the first page held, counted from 0. */
  first: number;
  pages: WindowPage<Row>[];
  /** The end for which a page is on its way or, if it has failed, is still wanted. */
  pending?: ScrollPosition;
  hasFailed?: boolean;
}

/** A window on one page, or an empty one. It starts further down for somebody who returns. */
export function createPageWindow<Row>(page?: CursorPage<Row>, first = 0): PageWindow<Row> {
  return { first, pages: page ? [page] : [] };
}

/** Reads the page at which somebody left the list, or the first one if there is no such page any longer. */
export function readPageOrFirst<Page extends CursorPage<unknown>>(
  first: number,
  read: (page: number) => Observable<Page>,
): Observable<{ first: number; page: Page }> {
  return read(first).pipe(
    switchMap((page) => (first > 0 && page.results.length === 0 ? readPageOrFirst(0, read) : of({ first, page }))),
  );
}

export function hasMorePages({ first, pages }: PageWindow<unknown>, position: ScrollPosition): boolean {
  return position === 'top' ? !!pages[0] && (first > 0 || !!pages[0].previous) : !!pages.at(-1)?.next;
}

/** What to fetch for an end: the page's number for lists by offset, its URL for lists by cursor. */
export function adjacentPage({ first, pages }: PageWindow<unknown>, position: ScrollPosition) {
  return position === 'top'
    ? { page: first - 1, url: pages[0]?.previous }
    : { page: first + pages.length, url: pages.at(-1)?.next };
}

export function pageRequested<Row>(window: PageWindow<Row>, position: ScrollPosition): PageWindow<Row> {
  return hasMorePages(window, position) ? { ...window, pending: position, hasFailed: false } : window;
}

export function pageFailed<Row>(window: PageWindow<Row>): PageWindow<Row> {
  return { ...window, hasFailed: true };
}

export function isPageLoading({ pending, hasFailed }: PageWindow<unknown>, position = pending): boolean {
  return !!pending && pending === position && !hasFailed;
}

/** Adds the page that was asked for and drops what exceeds `maxPages` at the far end. Any other page is ignored. */
export function pageLoaded<Row>(window: PageWindow<Row>, page: WindowPage<Row>, maxPages: number): PageWindow<Row> {
  const { first, pages, pending } = window;
  if (!pending) return window;
  if (pending === 'top') return { first: first - 1, pages: [page, ...pages].slice(0, maxPages) };
  const kept = [...pages, page].slice(-maxPages);
  return { first: first + pages.length + 1 - kept.length, pages: kept };
}

/** Puts fresh copies in the place of all held pages. A page that is on its way still counts, if there is one to come. */
export function pagesReloaded<Row>(held: PageWindow<Row>, pages: WindowPage<Row>[]): PageWindow<Row> {
  const window = { ...held, pages };
  return held.pending && hasMorePages(window, held.pending) ? window : { first: held.first, pages };
}

/** The rows in page order. One that moved to the next page between two fetches is listed once. */
export function windowRows<Row>({ pages }: PageWindow<Row>, idOf: (row: Row) => unknown): Row[] {
  const rows = pages.flatMap((page) => page.results);
  return [...new Map(rows.map((row) => [idOf(row), row])).values()];
}

/** Shows a new row on top. Where it belongs is known once the pages are read again. */
export function rowAdded<Row>(window: PageWindow<Row>, row: Row): PageWindow<Row> {
  const pages = window.pages.map((page, index) => (index ? page : { ...page, results: [row, ...page.results] }));
  return { ...window, pages };
}

/** Patches or removes held rows: `change` is given the rows of each page. */
export function changeRows<Row>(window: PageWindow<Row>, change: (rows: Row[]) => Row[]): PageWindow<Row> {
  return { ...window, pages: window.pages.map((page) => ({ ...page, results: change(page.results) })) };
}
