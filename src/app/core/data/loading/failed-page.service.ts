import { computed, inject, Service, signal } from '@angular/core';
import { isTransientError } from '@core/api/http/http-status';
import { NOT_FOUND_FAILURES } from '@core/routing/not-found-failures';
import type { Action } from '@ngrx/store';
import { defer, finalize, tap, type Observable } from 'rxjs';

/**
 * Tracks whether the current page's record has failed to load because of a network or server error. The app's layout
 * then shows an error instead of the page. The page stays open underneath, and appears as soon as a retry succeeds.
 */
@Service()
export class FailedPageService {
  private readonly pageFailures = inject(NOT_FOUND_FAILURES);
  private readonly failedReads = signal<readonly object[]>([]);

  readonly hasFailed = computed(() => this.failedReads().length > 0);

  /** If the read fails, marks the page as failed until a retry succeeds or is rejected, or the user leaves the page. */
  watch<Result extends Action & { error?: unknown }>(read$: Observable<Result>): Observable<Result> {
    return defer(() => {
      const read = {};
      const setFailed = (hasFailed: boolean) => {
        if (hasFailed !== this.failedReads().includes(read))
          this.failedReads.update((reads) => (hasFailed ? [...reads, read] : reads.filter((other) => other !== read)));
      };
      return read$.pipe(
        tap(({ type, error }) => setFailed(this.pageFailures.has(type) && isTransientError(error))),
        finalize(() => setFailed(false)),
      );
    });
  }
}
