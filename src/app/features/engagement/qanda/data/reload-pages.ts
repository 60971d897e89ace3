import type { CursorPage } from '@core/api/http/api.model';
import { adjacentPage, type PageWindow, type ScrollPosition } from '@core/data/paging/page-window';
import { EMPTY, expand, of, switchMap, toArray, type Observable } from 'rxjs';

/**
 * Reloads the loaded pages one after another. Follows the new `next` link of each page, because the old links would
 * skip rows that have moved to another page. Also loads pages that are added at the bottom during the reload, and
 * starts again if the first page is removed. With `isJustRead`, stops at the first page whose `next` link is unchanged.
 */
export function reloadPages<Row extends { id: number }, Page extends CursorPage<Row>>(
  pageWindow: () => PageWindow<Row>,
  fetchFirst: () => Observable<Page>,
  fetchPage: (link: string) => Observable<Page>,
  isJustRead = false,
): Observable<CursorPage<Row>[]> {
  const [start] = pageWindow().pages;
  if (!start) return EMPTY;
  const isFirstPageUnchanged = () => pageWindow().pages[0]?.previous === start.previous;
  const hasSameNextLink = (index: number, page?: Page) => isJustRead && page?.next === pageWindow().pages[index]?.next;
  const isLast = (index: number, page: Page) => index + 1 >= pageWindow().pages.length || hasSameNextLink(index, page);
  const previousRows = rowsById(pageWindow());
  return fetchFirst().pipe(
    expand((page, index) =>
      page.next && isFirstPageUnchanged() && !isLast(index, page) ? fetchPage(page.next) : EMPTY,
    ),
    toArray(),
    switchMap((reloaded) => {
      if (!isFirstPageUnchanged()) return reloadPages(pageWindow, fetchFirst, fetchPage, isJustRead);
      // Changes that arrived during the reload are newer than the response. Changed rows therefore keep their current
      // version, removed rows are left out, and new rows stay on top.
      const currentRows = rowsById(pageWindow());
      const reloadedRows = rowsById({ first: 0, pages: reloaded });
      const addedRows =
        pageWindow().pages[0]?.results.filter(({ id }) => !previousRows.has(id) && !reloadedRows.has(id)) ?? [];
      const latestVersion = (row: Row) =>
        currentRows.get(row.id) === previousRows.get(row.id) ? row : (currentRows.get(row.id) ?? []);
      const remainingPages = hasSameNextLink(reloaded.length - 1, reloaded.at(-1))
        ? pageWindow().pages.slice(reloaded.length)
        : [];
      const results = (page: Page, index: number) => [
        ...(index ? [] : addedRows),
        ...page.results.flatMap(latestVersion),
      ];
      return of([...reloaded.map((page, index) => ({ ...page, results: results(page, index) })), ...remainingPages]);
    }),
  );
}

function rowsById<Row extends { id: number }>({ pages }: PageWindow<Row>): ReadonlyMap<number, Row> {
  return new Map(pages.flatMap(({ results }) => results.map((row) => [row.id, row])));
}

/**
 * Fetches the page before or after the loaded pages. If the loaded pages at that end change during the request, fetches
 * the page that is now next to them.
 */
export function readAdjacentPage<Page>(
  pageWindow: () => PageWindow<unknown>,
  position: ScrollPosition,
  fetchPage: (link: string) => Observable<Page>,
): Observable<Page> {
  const { url } = adjacentPage(pageWindow(), position);
  if (!url) return EMPTY;
  return fetchPage(url).pipe(
    switchMap((page) =>
      adjacentPage(pageWindow(), position).url === url ? of(page) : readAdjacentPage(pageWindow, position, fetchPage),
    ),
  );
}
