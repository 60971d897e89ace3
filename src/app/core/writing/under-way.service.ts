import { Service } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import type { ActionCreator } from '@ngrx/store';
import { BehaviorSubject, defer, filter, finalize, map, race, take, timer, type Observable } from 'rxjs';

/** After this, the user may send again what the app does not. */
const PATIENCE_MS = 30_000;
/** One that hangs must not keep the user where they are. */
const LEAVING_PATIENCE_MS = 10_000;

/**
 * The actions that the server has yet to answer. It may take as long as it needs, so their button shows it:
 * `[pvBusy]="underWay.has(actions.emailNotes)"`.
 */
@Service()
export class UnderWay {
  private readonly deeds$ = new BehaviorSubject<readonly object[]>([]);
  /** In the order in which they were done. */
  readonly deeds = toSignal(this.deeds$, { requireSync: true });

  /**
   * Emits once there are none, or they have been waited for long enough. The next event or document waits for it: those of
   * several requests need their login to the end.
   */
  readonly settled$: Observable<void> = race(
    this.deeds$.pipe(filter(({ length }) => length === 0)),
    timer(LEAVING_PATIENCE_MS),
  ).pipe(
    take(1),
    map(() => undefined),
  );

  /** Where each of several records has such a button, give the properties by which their actions differ. */
  has<Trigger extends ActionCreator>({ type }: Trigger, record: Partial<ReturnType<Trigger>> = {}): boolean {
    const asked = Object.entries({ type, ...record });
    return this.deeds().some((deed) => asked.every(([name, value]) => Reflect.get(deed, name) === value));
  }

  follow<Answer>(deed: object, answer$: Observable<Answer>, mayBeSentAgain = false): Observable<Answer> {
    return defer(() => {
      const release = () => this.deeds$.next(this.deeds$.value.filter((other) => other !== deed));
      this.deeds$.next([...this.deeds$.value, deed]);
      if (mayBeSentAgain) setTimeout(release, PATIENCE_MS);
      return answer$.pipe(finalize(release));
    });
  }
}
