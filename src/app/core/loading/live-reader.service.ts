import { inject, Service } from '@angular/core';
import { catchError, defer, EMPTY, filter, merge, of, startWith, Subject, switchMap, tap, type Observable } from 'rxjs';
import { hasStatus, isRefusal } from '../http/http-status';
import { ToastService } from '../notifications/toast.service';
import { AUDIENCE_RELOAD_GAP_MS, coalesceReloads } from '../realtime/coalesce-reloads';
import { MissedMessagesService } from '../realtime/missed-messages.service';
import { FIRST_PAUSE_MS } from '../streams/growing-pause';
import { FailedReads } from './failed-reads.service';
import type { SeenIn } from './seen-in';

const JUST_READ_MS = 10_000;

interface LiveSource<Change, Result> {
  changes$: Observable<Change>;
  read: () => Observable<Result>;
  /**
   * Is given the changes since the last answer, or none at all when anything can have changed; and whether the last
   * read was only seconds ago, as it is when the channel is joined.
   */
  reload?: (changes: Change[], isJustRead: boolean) => Observable<Result>;
  /** Decides how soon missed messages are made up for: on a page, unless told otherwise. */
  seenIn?: () => SeenIn;
  /** What to pass on when there is nothing to show, or nothing any more. */
  failure: (error: unknown) => Result;
  quiet?: boolean;
  /** Every start reads it moments before the channel is joined, and a hall that starts together need not ask twice. */
  isReadAtStart?: boolean;
  /** Whether a failure with nothing to show is followed by another try. What is on show is kept up to date anyway. */
  canTryAgain?: boolean;
}

/** The rules of `readLive`, for a component's own store too. */
@Service()
export class LiveReader {
  private readonly failedReads = inject(FailedReads);
  private readonly missed = inject(MissedMessagesService);
  private readonly toasts = inject(ToastService);

  /** Reads at once, and again after changes for as long as it is followed. */
  follow<Change, Result>({
    changes$,
    read,
    reload: readChanges = read,
    seenIn = () => (isReadAtStart ? 'frame' : 'page'),
    failure,
    quiet,
    isReadAtStart,
    canTryAgain = true,
  }: LiveSource<Change, Result>): Observable<Result> {
    return defer(() => {
      let state: 'unread' | 'failed' | 'asked again' | 'sent again' | 'held' = 'unread';
      let news: Change[] = [];
      let missedSome = false;
      let readAt = 0;
      let isJustRead = false;
      const reload = (known: Change[]) => readChanges(known, isJustRead).pipe(tap({ error: () => (readAt = 0) }));
      let missesCovered = -1;
      let failures = 0;
      /** Why the last read has failed, if it has. */
      const outcomes = new Subject<unknown>();

      const readAgain = () => {
        isJustRead = Date.now() - readAt < JUST_READ_MS;
        readAt = Date.now();
        const known = missedSome ? [] : news;
        [news, missedSome] = [[], false];
        // A reload for known changes may bring these alone.
        if (state !== 'held' || known.length === 0) missesCovered = this.missed.count;
        if (state === 'held') return reload(known);
        const isAsked = state === 'asked again';
        return isAsked || state === 'sent again' ? this.failedReads.again(read(), isAsked) : read();
      };
      return merge(
        changes$.pipe(tap((change) => news.push(change))),
        this.missed.whenDue(seenIn).pipe(
          filter(() => this.missed.count > missesCovered),
          filter(({ isFirstJoin }) => !(isReadAtStart && isFirstJoin && Date.now() - readAt < JUST_READ_MS)),
          tap(() => (missedSome = true)),
        ),
        outcomes.pipe(
          switchMap((error) =>
            error ? this.failedReads.nextTry(error, ++failures, state === 'held' ? FIRST_PAUSE_MS : undefined) : EMPTY,
          ),
          tap((isAsked) => {
            if (state === 'failed') state = isAsked ? 'asked again' : 'sent again';
          }),
        ),
      ).pipe(
        startWith(null),
        coalesceReloads(
          () =>
            defer(readAgain).pipe(
              tap(() => {
                state = 'held';
                failures = 0;
                outcomes.next(undefined);
              }),
              catchError((error: unknown) => {
                missesCovered = -1;
                if (canTryAgain || state === 'held') outcomes.next(error);
                if ((state === 'unread' || state === 'asked again') && !quiet) this.toasts.errorUnlessAnnounced(error);
                if (state !== 'held' || hasStatus(error, 404)) {
                  // What is lost again by itself changes nothing.
                  const isNews = state !== 'sent again' || isRefusal(error);
                  state = 'failed';
                  return isNews ? of(failure(error)) : EMPTY;
                }
                console.warn('What is on show could not be brought up to date.', error);
                // Whatever this reload was for is still to be read.
                missedSome = true;
                return EMPTY;
              }),
            ),
          AUDIENCE_RELOAD_GAP_MS,
        ),
      );
    });
  }
}
