import type { CursorPage } from '@core/api/http/api.model';
import { adjacentPage, type PageWindow, type ScrollPosition } from '@core/data/paging/page-window';
import { EMPTY, expand, of, switchMap, toArray, type Observable } from 'rxjs';

/**
 * Reads the held pages again, each from the fresh link of the one before. The old links would skip rows that new or
 * up-voted ones have pushed over the end of a page. If pages are added below meanwhile, they are read too. If the first
 * one is dropped, it all begins again. If all was read only seconds ago (`isJustRead`), it ends with the first page that
 * leads on as before.
 */
export function reloadPages<Row extends { id: number }, Page extends CursorPage<Row>>(
  held: () => PageWindow<Row>,
  first: () => Observable<Page>,
  follow: (link: string) => Observable<Page>,
  isJustRead = false,
): Observable<CursorPage<Row>[]> {
  const [start] = held().pages;
  if (!start) return EMPTY;
  const isHeld = () => held().pages[0]?.previous === start.previous;
  const leadsOnAsBefore = (index: number, page?: Page) => isJustRead && page?.next === held().pages[index]?.next;
  const isLast = (index: number, page: Page) => index + 1 >= held().pages.length || leadsOnAsBefore(index, page);
  const rowsBefore = rowsById(held());
  return first().pipe(
    expand((page, index) => (page.next && isHeld() && !isLast(index, page) ? follow(page.next) : EMPTY)),
    toArray(),
    switchMap((fresh) => {
      if (!isHeld()) return reloadPages(held, first, follow, isJustRead);
      // A row that has changed meanwhile is newer than the answer, one that has gone stays away, and one that has come
      // stays on top.
      const rows = rowsById(held());
      const answered = rowsById({ first: 0, pages: fresh });
      const come = held().pages[0]?.results.filter(({ id }) => !rowsBefore.has(id) && !answered.has(id)) ?? [];
      const newest = (row: Row) => (rows.get(row.id) === rowsBefore.get(row.id) ? row : (rows.get(row.id) ?? []));
      const kept = leadsOnAsBefore(fresh.length - 1, fresh.at(-1)) ? held().pages.slice(fresh.length) : [];
      const results = (page: Page, index: number) => [...(index ? [] : come), ...page.results.flatMap(newest)];
      return of([...fresh.map((page, index) => ({ ...page, results: results(page, index) })), ...kept]);
    }),
  );
}

function rowsById<Row extends { id: number }>({ pages }: PageWindow<Row>): ReadonlyMap<number, Row> {
  return new Map(pages.flatMap(({ results }) => results.map((row) => [row.id, row])));
}

/**
 * Reads the page beyond an end of the held ones. If that end has moved meanwhile, the page no longer joins them, and
 * the next one is read in its place.
 */
export function readAdjacentPage<Page>(
  held: () => PageWindow<unknown>,
  position: ScrollPosition,
  follow: (link: string) => Observable<Page>,
): Observable<Page> {
  const { url } = adjacentPage(held(), position);
  if (!url) return EMPTY;
  return follow(url).pipe(
    switchMap((page) =>
      adjacentPage(held(), position).url === url ? of(page) : readAdjacentPage(held, position, follow),
    ),
  );
}
