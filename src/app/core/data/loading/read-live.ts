import { inject } from '@angular/core';
import { injectAppName } from '@core/app/current-app-name';
import type { Action, ActionCreator } from '@ngrx/store';
import { defer, NEVER, switchMap, takeUntil, type Observable } from 'rxjs';
import { FailedPageService } from './failed-page.service';
import { LiveReader, type LiveSource } from './live-reader.service';
import { injectTriggers, type Read } from './read-latest';

type LiveOptions<Change> = Pick<
  LiveSource<Change, Action>,
  'resultFromChange' | 'seenIn' | 'isReadAtStart' | 'isUnannounced'
>;

interface LiveRead<Trigger extends ActionCreator, Change>
  extends Omit<Read<Trigger>, 'canTryAgain'>, LiveOptions<Change> {
  /** Emits when the record has changed. Stays subscribed while the page is open. */
  changes?: (action: ReturnType<Trigger>) => Observable<Change>;
  /**
   * Reloads the record, instead of `read`. Set it if `read` would fetch too much, or make the user lose their place in
   * a list. `changed` lists the changes since the last read. If `changed` is empty, messages may have been missed, and
   * anything may have changed. `isJustRead` is `true` if the whole record was read only seconds ago.
   */
  reload?: (action: ReturnType<Trigger>, appName: string, changed: Change[], isJustRead: boolean) => Observable<Action>;
}

/**
 * Like `readLatest`, for a record that must stay up to date. Reloads it after a change, and when messages may have been
 * missed. Changes during a reload cause one more reload, after a delay. A failed reload keeps the loaded data, unless
 * the record no longer exists.
 */
export function readLive<Trigger extends ActionCreator, Change>(
  options: LiveRead<Trigger, Change>,
): Observable<Action> {
  const { changes = () => NEVER, read, reload = read, failure } = options;
  const { triggers$, ended$ } = injectTriggers(options);
  const appName = injectAppName();
  const reader = inject(LiveReader);
  const failedPage = inject(FailedPageService);

  const watchRecord = (action: ReturnType<Trigger>) =>
    reader.watchRecord({
      ...options,
      changes$: defer(() => changes(action)),
      read: () => read(action, appName()),
      reload: (changes: Change[], isJustRead) => reload(action, appName(), changes, isJustRead),
      failure: (error) => failure({ error }, action),
    });
  return triggers$.pipe(switchMap((action) => failedPage.watch(watchRecord(action)).pipe(takeUntil(ended$))));
}
