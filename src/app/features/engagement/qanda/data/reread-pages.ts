import type { CursorPage } from '@core/api/api.model';
import { pageBeyond, type PageWindow, type ScrollPosition } from '@core/paging/page-window';
import { EMPTY, expand, of, switchMap, toArray, type Observable } from 'rxjs';

/**
 * Reads the held pages again, each from the fresh link of the one before. The old links would skip rows that new or
 * up-voted ones have pushed over the end of a page. If pages are added below meanwhile, they are read too. If the first
 * one is dropped, it all begins again.
 */
export function rereadPages<Row, Page extends CursorPage<Row>>(
  held: () => PageWindow<Row>,
  first: () => Observable<Page>,
  follow: (link: string) => Observable<Page>,
): Observable<Page[]> {
  const [start] = held().pages;
  if (!start) return EMPTY;
  const isHeld = () => held().pages[0] === start;
  return first().pipe(
    expand(({ next }, index) => (next && isHeld() && index + 1 < held().pages.length ? follow(next) : EMPTY)),
    toArray(),
    switchMap((fresh) => (isHeld() ? of(fresh) : rereadPages(held, first, follow))),
  );
}

/**
 * Reads the page beyond an end of the held ones. If that end has moved meanwhile, the page no longer joins them, and
 * the next one is read in its place.
 */
export function readBeyond<Page>(
  held: () => PageWindow<unknown>,
  position: ScrollPosition,
  follow: (link: string) => Observable<Page>,
): Observable<Page> {
  const { url } = pageBeyond(held(), position);
  if (!url) return EMPTY;
  return follow(url).pipe(
    switchMap((page) => (pageBeyond(held(), position).url === url ? of(page) : readBeyond(held, position, follow))),
  );
}
