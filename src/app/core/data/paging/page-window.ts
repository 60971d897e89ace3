import type { CursorPage } from '@core/api/http/api.model';
import { of, switchMap, type Observable } from 'rxjs';

export type ScrollPosition = 'top' | 'bottom';

/** `currentUrl` is the URL that the page was loaded from, for lists that reload all pages of the window. */
type WindowPage<Row> = CursorPage<Row> & { currentUrl?: string };

/**
 * A few consecutive pages of a long list, kept in an NgRx slice. The window moves only when a page has loaded, so a
 * failed or cancelled request leaves no gap, and the next scroll requests the same page.
 */
export interface PageWindow<Row> {
  /** The number of the first page in the window, counted from 0. */
  first: number;
  pages: WindowPage<Row>[];
  /** The end of the window at which a page is loading or, if `hasFailed`, must be retried. */
  pending?: ScrollPosition;
  hasFailed?: boolean;
}

/**
 * Creates a window with one page, or an empty window. `first` is above 0 when the user returns to a later page of the
 * list.
 */
export function createPageWindow<Row>(page?: CursorPage<Row>, first = 0): PageWindow<Row> {
  return { first, pages: page ? [page] : [] };
}

/**
 * Loads page `first`, at which the user left the list. If that page no longer has any rows, loads the list's first
 * page.
 */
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

/**
 * Returns the number and the URL of the page before or after the window. Lists that load by offset need the number, and
 * lists that load by cursor need the URL.
 */
export function adjacentPage({ first, pages }: PageWindow<unknown>, position: ScrollPosition) {
  return position === 'top'
    ? { page: first - 1, url: pages[0]?.previous }
    : { page: first + pages.length, url: pages.at(-1)?.next };
}

export function withRequestedPage<Row>(window: PageWindow<Row>, position: ScrollPosition): PageWindow<Row> {
  return hasMorePages(window, position) ? { ...window, pending: position, hasFailed: false } : window;
}

export function withFailedPage<Row>(window: PageWindow<Row>): PageWindow<Row> {
  return { ...window, hasFailed: true };
}

export function isPageLoading({ pending, hasFailed }: PageWindow<unknown>, position = pending): boolean {
  return !!pending && pending === position && !hasFailed;
}

/**
 * Adds the requested page, and removes pages beyond `maxPages` at the other end. Ignores a page that was not requested.
 */
export function withLoadedPage<Row>(window: PageWindow<Row>, page: WindowPage<Row>, maxPages: number): PageWindow<Row> {
  const { first, pages, pending } = window;
  if (!pending) return window;
  if (pending === 'top') return { first: first - 1, pages: [page, ...pages].slice(0, maxPages) };
  const remainingPages = [...pages, page].slice(-maxPages);
  return { first: first + pages.length + 1 - remainingPages.length, pages: remainingPages };
}

/** Replaces all pages. Keeps `pending` only if the list still has more pages at that end. */
export function withReloadedPages<Row>(lastWindow: PageWindow<Row>, pages: WindowPage<Row>[]): PageWindow<Row> {
  const window = { ...lastWindow, pages };
  return lastWindow.pending && hasMorePages(window, lastWindow.pending) ? window : { first: lastWindow.first, pages };
}

/** Returns the rows in page order, without duplicates. A row may have moved to the next page between two requests. */
export function windowRows<Row>({ pages }: PageWindow<Row>, idOf: (row: Row) => unknown): Row[] {
  const rows = pages.flatMap((page) => page.results);
  return [...new Map(rows.map((row) => [idOf(row), row])).values()];
}

/** Adds a new row on top. The next reload sorts it into the list. */
export function withAddedRow<Row>(window: PageWindow<Row>, row: Row): PageWindow<Row> {
  const pages = window.pages.map((page, index) => (index ? page : { ...page, results: [row, ...page.results] }));
  return { ...window, pages };
}

/** Patches or removes rows. `change` is called for each page, and returns its new rows. */
export function changeRows<Row>(window: PageWindow<Row>, change: (rows: Row[]) => Row[]): PageWindow<Row> {
  return { ...window, pages: window.pages.map((page) => ({ ...page, results: change(page.results) })) };
}
