import { inject, Service } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { Actions, ofType } from '@ngrx/effects';
import {
  catchError,
  defer,
  EMPTY,
  filter,
  first,
  map,
  merge,
  of,
  race,
  ReplaySubject,
  shareReplay,
  switchMap,
  take,
  takeUntil,
  tap,
  timer,
  type Observable,
} from 'rxjs';
import { LOGIN_ENDED } from '../authentication/login-ended';
import { isRefusal } from '../http/http-status';
import { ifStored, unlessStored } from './answered';
import { NoAnswer } from './no-answer';

/** Longer than a slow network takes. */
const ANSWER_PATIENCE_MS = 30_000;
const LOOK_PATIENCE_MS = 10_000;
/** A request that is open for longer counts as lost, and the same words may go out once more. */
const LOST_AFTER_MS = 120_000;

const isFound = <Stored>(stored: Stored | undefined): stored is Stored => stored !== undefined;

/**
 * Sends what people write. After a while they get their words back, but only the waiting is given up: the request goes
 * on, and its answer counts however late it comes.
 */
@Service()
export class SentWords {
  private readonly loginEnded$ = inject<Actions>(Actions).pipe(ofType(...LOGIN_ENDED));
  /** By the words' ids: requests of which nobody knows how they ended, or will end. */
  private readonly unanswered = new Map<string, Observable<unknown>>();
  /** By the words' ids: what the newest try tells. The others fall silent, or the one answer would be told several times. */
  private readonly newest = new Map<string, Observable<unknown>>();

  constructor() {
    this.loginEnded$.pipe(takeUntilDestroyed()).subscribe(() => {
      this.unanswered.clear();
      this.newest.clear();
    });
  }

  /**
   * Emits what is stored, or fails with `NoAnswer` if after 30 seconds `findStored$` finds nothing either. Words that are
   * sent again have the same id. They go out only if those from before have not arrived.
   */
  send<Stored>(id: string, send$: Observable<Stored>, findStored$: Observable<Stored | undefined>): Observable<Stored> {
    return defer(() => {
      let isGivenBack = false;
      const look$ = timer(ANSWER_PATIENCE_MS).pipe(
        switchMap(() => findStored$),
        catchError(() => of(undefined)),
        shareReplay({ bufferSize: 1, refCount: true }),
      );
      const answer$ = this.findEarlier(id, findStored$).pipe(
        switchMap((earlier) => {
          if (isFound(earlier)) return of(earlier);
          return isGivenBack ? EMPTY : this.request(id, send$);
        }),
      );
      const stored$ = new ReplaySubject<Stored>(1);
      this.newest.set(id, stored$);
      const isNewest = () => this.newest.get(id) === stored$;
      merge(unlessStored(answer$, findStored$), look$.pipe(filter(isFound)))
        .pipe(
          take(1),
          filter(isNewest),
          tap({
            next: () => this.forget(id),
            error: (error: unknown) => isNewest() && isRefusal(error) && this.forget(id),
          }),
          takeUntil(this.loginEnded$),
        )
        .subscribe(stored$);

      const foundNothing$ = look$.pipe(filter((stored) => !isFound(stored)));
      const silence$ = merge(foundNothing$, timer(ANSWER_PATIENCE_MS + LOOK_PATIENCE_MS)).pipe(
        map(() => {
          isGivenBack = true;
          throw new NoAnswer(stored$);
        }),
      );
      return race(stored$, silence$);
    });
  }

  private findEarlier<Stored>(id: string, findStored$: Observable<Stored | undefined>): Observable<Stored | undefined> {
    const earlier$ = this.unanswered.get(id) as Observable<Stored> | undefined;
    if (!earlier$) return of(undefined);
    const found$ = ifStored(findStored$, LOOK_PATIENCE_MS);
    return merge(found$, earlier$.pipe(catchError(() => EMPTY))).pipe(first(isFound, undefined));
  }

  private forget(id: string): void {
    this.unanswered.delete(id);
    this.newest.delete(id);
  }

  private request<Stored>(id: string, send$: Observable<Stored>): Observable<Stored> {
    const answer$ = new ReplaySubject<Stored>(1);
    const isLost$ = timer(new Date(Date.now() + LOST_AFTER_MS));
    this.unanswered.set(id, answer$.pipe(takeUntil(isLost$)));
    send$.pipe(takeUntil(this.loginEnded$)).subscribe(answer$);
    return answer$;
  }
}
