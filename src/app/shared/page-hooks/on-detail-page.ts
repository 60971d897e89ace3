import { DestroyRef, inject, type Signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { ActivatedRoute, type ParamMap } from '@angular/router';
import { parseId } from '@core/api/http/api-path';
import { isDeepEqual } from '@core/util/collections/is-deep-equal';
import { distinctUntilChanged, map, tap } from 'rxjs';

export interface PageHooks<Subject> {
  enter: (subject: Subject) => void;
  leave?: () => void;
}

/**
 * Like `onPage`, for the id of the page's record. An id without leading digits becomes NaN. The API client rejects NaN
 * without sending a request, and the page handles this like any other failed request.
 */
export function onDetailPage(param: string, hooks: PageHooks<number>): Signal<number> {
  return onPage((params) => parseId(params.get(param)) ?? NaN, hooks);
}

/**
 * Calls `enter` immediately with the value that `read` returns, and again when the value changes. Calls `leave` when
 * the page is destroyed. Returns the value as a signal.
 */
export function onPage<Subject>(
  read: (params: ParamMap) => Subject,
  { enter, leave }: PageHooks<Subject>,
): Signal<Subject> {
  if (leave) inject(DestroyRef).onDestroy(leave);
  const subject$ = inject(ActivatedRoute).paramMap.pipe(
    map(read),
    distinctUntilChanged<Subject>(isDeepEqual),
    tap(enter),
  );
  return toSignal(subject$, { requireSync: true });
}
