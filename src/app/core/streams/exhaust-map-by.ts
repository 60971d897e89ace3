import { defer, EMPTY, finalize, mergeMap, type Observable, type OperatorFunction } from 'rxjs';

/** One call at a time for each record, and different records side by side: a double tap sends once. */
export function exhaustMapBy<Value, Result>(
  keyOf: (value: Value) => unknown,
  project: (value: Value) => Observable<Result>,
): OperatorFunction<Value, Result> {
  return (source) =>
    defer(() => {
      const running = new Set<unknown>();
      return source.pipe(
        mergeMap((value) => {
          const key = keyOf(value);
          if (running.has(key)) return EMPTY;
          running.add(key);
          return project(value).pipe(finalize(() => running.delete(key)));
        }),
      );
    });
}
