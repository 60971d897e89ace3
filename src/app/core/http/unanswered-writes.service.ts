import { Service } from '@angular/core';
import { BehaviorSubject, defer, filter, finalize, map, race, take, timer, type Observable } from 'rxjs';

/** One that hangs must not keep the user where they are. */
const PATIENCE_MS = 10_000;

/** Changes that are on their way to the server. A document that is replaced meanwhile would take them along. */
@Service()
export class UnansweredWrites {
  private readonly count = new BehaviorSubject(0);

  /** Emits once there are none, or they have been waited for long enough. */
  readonly settled$: Observable<void> = race(this.count.pipe(filter((count) => count === 0)), timer(PATIENCE_MS)).pipe(
    take(1),
    map(() => undefined),
  );

  follow<Answer>(write$: Observable<Answer>): Observable<Answer> {
    return defer(() => {
      this.count.next(this.count.value + 1);
      return write$.pipe(finalize(() => this.count.next(this.count.value - 1)));
    });
  }
}

/**
 * Changes of several requests, such as a note that is read before it is saved. They need their login to the end, so that
 * the next event waits for them too.
 */
@Service()
export class StepwiseWrites extends UnansweredWrites {}
