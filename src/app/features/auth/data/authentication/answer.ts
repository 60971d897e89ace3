import type { Action } from '@ngrx/store';
import { catchError, mergeMap, of, takeUntil, type Observable, type OperatorFunction } from 'rxjs';

/** Turns a call into its success actions or its failure action; into neither once it is no longer wanted. */
export function answer<Body>(
  success: (body: Body) => Action | Action[],
  failure: (props: { error: unknown }) => Action | Action[],
  unwanted$: Observable<unknown>,
): OperatorFunction<Body, Action> {
  return (call$) =>
    call$.pipe(
      takeUntil(unwanted$),
      mergeMap((body) => [success(body)].flat()),
      catchError((error: unknown) => of(...[failure({ error })].flat())),
    );
}
