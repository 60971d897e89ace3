import { inject } from '@angular/core';
import type { Action, ActionCreator } from '@ngrx/store';
import { catchError, defer, EMPTY, merge, of, startWith, switchMap, takeUntil, tap, type Observable } from 'rxjs';
import { hasStatus } from '../http/http-status';
import { AUDIENCE_RELOAD_GAP_MS, coalesceReloads } from '../realtime/coalesce-reloads';
import { MissedMessagesService } from '../realtime/missed-messages.service';
import { injectRead, type Read } from './read-latest';

interface LiveRead<Trigger extends ActionCreator, Change> extends Read<Trigger> {
  /** What says that something has changed, for as long as the page is open. */
  changes: (action: ReturnType<Trigger>) => Observable<Change>;
  /**
   * Reads again, where the first read would ask for too much or take the reader's place away. It is given the changes
   * since the last read, or none at all when messages may have been missed: then anything can have changed.
   */
  reload?: (action: ReturnType<Trigger>, appName: string, changes: Change[]) => Observable<Action>;
}

/**
 * As `readLatest`, for what must stay up to date: it reads again when something has changed, and once after messages
 * may have been missed. One reload is under way at a time and one follows it, with a pause between. A reload that
 * fails leaves what is on show, unless the record is gone.
 */
export function readLive<Trigger extends ActionCreator, Change>(
  options: LiveRead<Trigger, Change>,
): Observable<Action> {
  const { changes, read, reload = read, failure, quiet } = options;
  const { triggers$, ended$, appName, tell } = injectRead(options);
  const { missed$ } = inject(MissedMessagesService);

  const follow = (action: ReturnType<Trigger>) =>
    defer(() => {
      let state: 'unread' | 'failed' | 'held' = 'unread';
      let news: Change[] = [];
      let missedSome = false;

      const readAgain = () => {
        const known = missedSome ? [] : news;
        [news, missedSome] = [[], false];
        return state === 'held' ? reload(action, appName(), known) : read(action, appName());
      };
      return merge(
        changes(action).pipe(tap((change) => news.push(change))),
        missed$.pipe(tap(() => (missedSome = true))),
      ).pipe(
        startWith(null),
        coalesceReloads(
          () =>
            defer(readAgain).pipe(
              tap(() => (state = 'held')),
              catchError((error: unknown) => {
                if (state === 'unread' && !quiet) tell(error);
                if (state !== 'held' || hasStatus(error, 404)) {
                  state = 'failed';
                  return of(failure({ error }, action));
                }
                console.warn('What is on show could not be brought up to date.', error);
                return EMPTY;
              }),
            ),
          AUDIENCE_RELOAD_GAP_MS,
        ),
      );
    });
  return triggers$.pipe(switchMap((action) => follow(action).pipe(takeUntil(ended$))));
}
