import { concatMap, defer, EMPTY, map, type Observable, type OperatorFunction } from 'rxjs';

/**
 * Turns a burst of triggers into at most one reload in flight and one after it, for the latest trigger.
 * `reload` handles its own errors, as it would inside `switchMap`.
 */
export function coalesceReloads<Trigger, Result>(
  reload: (trigger: Trigger) => Observable<Result>,
): OperatorFunction<Trigger, Result> {
  return (triggers) =>
    defer(() => {
      let latest = 0;
      return triggers.pipe(
        map((trigger) => ({ trigger, turn: ++latest })),
        concatMap(({ trigger, turn }) => (turn === latest ? reload(trigger) : EMPTY)),
      );
    });
}
