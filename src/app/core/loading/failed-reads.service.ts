import { afterNextRender, computed, inject, Service, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import {
  defer,
  filter,
  finalize,
  fromEvent,
  merge,
  mergeMap,
  share,
  Subject,
  tap,
  timeout,
  type Observable,
} from 'rxjs';
import { spreadOut } from '../streams/spread-out';

/** Longer than a slow network takes. Without an end, a read that hangs would keep "Try again" out of reach. */
const PATIENCE_MS = 60_000;

/** Has whatever failed to load sent again, so that no page has to wire its failure card. */
@Service()
export class FailedReads {
  private readonly asked = new Subject<void>();
  private readonly underWay = signal<readonly Observable<unknown>[]>([]);

  /** Components come first: what a list asks for anew, such as its next page, need not be sent by its effect too. */
  private readonly turns$ = merge(this.asked, fromEvent(window, 'online').pipe(spreadOut())).pipe(
    mergeMap(() => ['components', 'effects'] as const),
    share(),
  );

  /** The user has asked for it, or the device is back online. */
  readonly tryAgain$ = this.turns$.pipe(filter((turn) => turn === 'effects'));
  readonly componentsTryAgain$ = this.turns$.pipe(filter((turn) => turn === 'components'));

  readonly isTryingAgain = computed(() => this.underWay().length > 0);

  tryAgain(): void {
    this.asked.next();
  }

  /** For a read that has failed before. */
  again<Result>(read$: Observable<Result>): Observable<Result> {
    return defer(() => {
      this.underWay.update((reads) => [...reads, read$]);
      return read$.pipe(
        timeout({ first: PATIENCE_MS }),
        // Whose page has failed again need not wait for the menu, or whatever else is still on its way.
        tap({ error: () => this.underWay.set([]) }),
        finalize(() => this.underWay.update((reads) => reads.filter((other) => other !== read$))),
      );
    });
  }
}

/** For what a component or its own store reads; whatever goes through `readLatest` and the like needs nothing. */
export function onTryAgain(hasFailed: () => unknown, reload: () => void): void {
  // A page that is just opening has no inputs yet, and nothing that has failed.
  let isDrawn = false;
  afterNextRender(() => (isDrawn = true));
  inject(FailedReads)
    .componentsTryAgain$.pipe(takeUntilDestroyed())
    .subscribe(() => {
      if (isDrawn && hasFailed()) reload();
    });
}
