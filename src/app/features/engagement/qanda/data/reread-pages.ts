import type { CursorPage } from '@core/api/api.model';
import { EMPTY, expand, toArray, type Observable } from 'rxjs';

/**
 * Reads up to `count` consecutive pages, each from the fresh link of the one before. The links held from earlier
 * would skip the rows that new or up-voted ones have pushed over the end of a page.
 */
export function rereadPages<Page extends CursorPage<unknown>>(
  first$: Observable<Page>,
  count: number,
  follow: (link: string) => Observable<Page>,
): Observable<Page[]> {
  return first$.pipe(
    expand(({ next }, index) => (next && index + 1 < count ? follow(next) : EMPTY)),
    toArray(),
  );
}
