import { computed, inject, Service, signal } from '@angular/core';
import type { Action } from '@ngrx/store';
import { defer, finalize, tap, type Observable } from 'rxjs';
import { hasGotNoAnswer } from '../http/http-status';
import { NOT_FOUND_FAILURES } from '../routing/not-found-failures';

/**
 * Knows whether the page on show lacks its record because the network or the server has lost it. The frame then shows a
 * failure in its place. The page stays open beneath, so that nothing but its record has to come for it to appear.
 */
@Service()
export class LostPageService {
  private readonly pageFailures = inject(NOT_FOUND_FAILURES);
  private readonly lost = signal<readonly object[]>([]);

  readonly isLost = computed(() => this.lost().length > 0);

  /** Follows a read, from its first try until it is answered or its page is left. */
  watch<Result extends Action & { error?: unknown }>(read$: Observable<Result>): Observable<Result> {
    return defer(() => {
      const read = {};
      const markLost = (isLost: boolean) => {
        if (isLost !== this.lost().includes(read))
          this.lost.update((reads) => (isLost ? [...reads, read] : reads.filter((other) => other !== read)));
      };
      return read$.pipe(
        tap(({ type, error }) => markLost(this.pageFailures.has(type) && hasGotNoAnswer(error))),
        finalize(() => markLost(false)),
      );
    });
  }
}
