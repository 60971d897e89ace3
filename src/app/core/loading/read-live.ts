import { inject } from '@angular/core';
import type { Action, ActionCreator } from '@ngrx/store';
import { defer, NEVER, switchMap, takeUntil, type Observable } from 'rxjs';
import { injectAppName } from '../app-core/current-app-name';
import { LiveReader, type LiveSource } from './live-reader.service';
import { LostPageService } from './lost-page.service';
import { injectOccasions, type Read } from './read-latest';

type Upkeep<Change> = Pick<LiveSource<Change, Action>, 'take' | 'seenIn' | 'isReadAtStart' | 'isUnannounced'>;

interface LiveRead<Trigger extends ActionCreator, Change> extends Omit<Read<Trigger>, 'canTryAgain'>, Upkeep<Change> {
  /** Emits when something has changed. It is followed for as long as the page is open. */
  changes?: (action: ReturnType<Trigger>) => Observable<Change>;
  /**
   * Reads again, for a record whose first read would ask for too much or take the reader's place away. It is given the
   * changes since the last read. An empty list means that messages may have been missed, so that anything can have
   * changed or, if `isJustRead`, whatever others change within seconds.
   */
  reload?: (action: ReturnType<Trigger>, appName: string, changes: Change[], isJustRead: boolean) => Observable<Action>;
}

/**
 * As `readLatest`, for what must stay up to date: it reads again when something has changed, and once after messages
 * may have been missed. One reload is under way at a time and one follows it, with a pause between. A reload that
 * fails leaves what is on show, unless the record is gone.
 */
export function readLive<Trigger extends ActionCreator, Change>(
  options: LiveRead<Trigger, Change>,
): Observable<Action> {
  const { changes = () => NEVER, read, reload = read, failure } = options;
  const { triggers$, ended$ } = injectOccasions(options);
  const appName = injectAppName();
  const reader = inject(LiveReader);
  const lostPage = inject(LostPageService);

  const follow = (action: ReturnType<Trigger>) =>
    reader.follow({
      ...options,
      changes$: defer(() => changes(action)),
      read: () => read(action, appName()),
      reload: (news: Change[], isJustRead) => reload(action, appName(), news, isJustRead),
      failure: (error) => failure({ error }, action),
    });
  return triggers$.pipe(switchMap((action) => lostPage.watch(follow(action)).pipe(takeUntil(ended$))));
}
