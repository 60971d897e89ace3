import { AUDIENCE_RELOAD_GAP_MS, coalesceReloads } from '@core/realtime/coalesce-reloads';
import { debounce, defer, merge, tap, type Observable, type OperatorFunction } from 'rxjs';

export type QandaPart = 'questions' | 'settings';

/**
 * Reads again the parts of a Q&A that went stale, in one queue, so that a full hall causes two reloads a second at most.
 * What goes stale during the first load waits for `loaded$`: that load may have been answered before the change.
 */
export function reloadStaleParts<Result>(
  loaded$: Observable<unknown>,
  reload: Record<QandaPart, () => Observable<Result>>,
): OperatorFunction<QandaPart, Result> {
  return (parts) =>
    defer(() => {
      const stale = new Set<QandaPart>();
      const reloadAll = () => {
        const due = [...stale];
        stale.clear();
        return merge(...due.map((part) => reload[part]()));
      };
      return parts.pipe(
        tap((part) => stale.add(part)),
        debounce(() => loaded$),
        coalesceReloads(reloadAll, AUDIENCE_RELOAD_GAP_MS),
      );
    });
}
