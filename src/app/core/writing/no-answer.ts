import { catchError, EMPTY, type Observable } from 'rxjs';

/** Not a no: what was sent may still go through. */
export class NoAnswer<Stored = unknown> extends Error {
  /** Out of reach for the store, which freezes whatever an action carries. */
  readonly #late$: Observable<Stored>;

  constructor(late$: Observable<Stored>) {
    super('There is no answer yet.');
    this.#late$ = late$;
  }

  /** Tells what was stored after all, and fails if the server refuses it. */
  get late$(): Observable<Stored> {
    return this.#late$;
  }
}

/** The answer that may still come after a failure. */
export function lateAnswer<Stored>(error: unknown): Observable<Stored> {
  return error instanceof NoAnswer ? (error as NoAnswer<Stored>).late$.pipe(catchError(() => EMPTY)) : EMPTY;
}

/** For those who write without `write`: goes on to the late answer, and else ends with the failure. */
export const orLateAnswer = <Stored>() => catchError<Stored, Observable<Stored>>((error) => lateAnswer(error));
