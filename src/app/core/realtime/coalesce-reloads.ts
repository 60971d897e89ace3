import {
  concatMap,
  defer,
  EMPTY,
  ignoreElements,
  map,
  merge,
  timer,
  type Observable,
  type OperatorFunction,
} from 'rxjs';

/** For what a whole hall changes at once: on a fast network, reloads would otherwise follow each other without pause. */
export const AUDIENCE_RELOAD_GAP_MS = 500;

/**
 * Turns a burst of triggers into at most one reload in flight and one after it, for the latest trigger.
 * Reloads start at least `gapMs` apart. `reload` handles its own errors, as it would inside `switchMap`.
 */
export function coalesceReloads<Trigger, Result>(
  reload: (trigger: Trigger) => Observable<Result>,
  gapMs = 0,
): OperatorFunction<Trigger, Result> {
  const gap = gapMs ? timer(gapMs).pipe(ignoreElements()) : EMPTY;
  return (triggers) =>
    defer(() => {
      let latest = 0;
      return triggers.pipe(
        map((trigger) => ({ trigger, turn: ++latest })),
        concatMap(({ trigger, turn }) => (turn === latest ? merge(reload(trigger), gap) : EMPTY)),
      );
    });
}
