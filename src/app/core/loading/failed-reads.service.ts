import { computed, inject, Service, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { defer, finalize, fromEvent, map, merge, Subject, type Observable } from 'rxjs';

/** Has whatever failed to load sent again, so that no page has to wire its failure card. */
@Service()
export class FailedReads {
  private readonly asked = new Subject<void>();
  private readonly underWay = signal(0);

  /** The user has asked for it, or the device is back online. */
  readonly tryAgain$: Observable<void> = merge(this.asked, fromEvent(window, 'online')).pipe(map(() => undefined));

  /** A spinner takes the place of the failure card meanwhile. */
  readonly isTryingAgain = computed(() => this.underWay() > 0);

  tryAgain(): void {
    this.asked.next();
  }

  /** For a read that has failed before. */
  again<Result>(read$: Observable<Result>): Observable<Result> {
    return defer(() => {
      this.underWay.update((count) => count + 1);
      return read$.pipe(finalize(() => this.underWay.update((count) => count - 1)));
    });
  }
}

/** For what a component or its own store reads; whatever goes through `readLatest` and the like needs nothing. */
export function onTryAgain(hasFailed: () => unknown, reload: () => void): void {
  inject(FailedReads)
    .tryAgain$.pipe(takeUntilDestroyed())
    .subscribe(() => {
      if (hasFailed()) reload();
    });
}
