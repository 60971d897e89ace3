import { inject, Injector, runInInjectionContext, Service } from '@angular/core';
import {
  BehaviorSubject,
  concat,
  defer,
  EMPTY,
  filter,
  ignoreElements,
  map,
  merge,
  mergeMap,
  of,
  repeat,
  retry,
  switchMap,
  take,
  tap,
  throwError,
  timer,
  type Observable,
} from 'rxjs';
import { hasStatus, isRefusal, isTooBusy } from '../http/http-status';
import { ToastService } from '../notifications/toast.service';
import { MissedMessagesService, type Notice } from '../realtime/missed-messages.service';
import { FIRST_PAUSE_MS } from '../streams/growing-pause';
import { elapsedMs } from '../time/elapsed';
import { FailedReads } from './failed-reads.service';
import type { SeenIn } from './seen-in';

/** For what a whole hall changes at once: on a fast network, reads would otherwise follow each other without pause. */
const GAP_MS = 500;
const JUST_READ_MS = 10_000;
/**
 * Longer than a glance at another app. Users may have done something on another device meanwhile, which few messages
 * tell of. And a phone that has slept takes up to half a minute to notice that its connection is dead.
 */
const LONG_HIDDEN_MS = 30_000;

export interface LiveSource<Change, Result> {
  changes$: Observable<Change>;
  /** What a change brings by itself. On a page that is there, it waits for no answer from a busy server. */
  take?: (change: Change) => Observable<Result>;
  read: () => Observable<Result>;
  /**
   * Reads again, given the changes since the last answer. An empty list means that anything can have changed.
   * `isJustRead` says that all was read only seconds ago, as it is when the channel is joined.
   */
  reload?: (changes: Change[], isJustRead: boolean) => Observable<Result>;
  /** Where the record is seen, which decides how soon missed messages are made up for. On a page, unless given. */
  seenIn?: () => SeenIn;
  /** What to pass on when there is nothing to show, or nothing any more. */
  failure: (error: unknown) => Result;
  quiet?: boolean;
  /**
   * For what each start reads moments before the channel is joined. It is not read again then, or a hall that starts
   * together would ask for everything twice.
   */
  isReadAtStart?: boolean;
  /** Whether no message tells of its changes, as of what users do on their other devices. */
  isUnannounced?: boolean;
}

/** The rules of `readLive`, for a component's own store too. */
@Service()
export class LiveReader {
  private readonly injector = inject(Injector);

  /** Reads at once, and again after changes for as long as it is followed. */
  follow<Change, Result>(source: LiveSource<Change, Result>): Observable<Result> {
    return defer(() => runInInjectionContext(this.injector, () => new LiveRecord(source)).follow());
  }
}

/** A record is read until it is there, and then kept up to date. */
class LiveRecord<Change, Result> {
  private readonly failedReads = inject(FailedReads);
  private readonly missed = inject(MissedMessagesService);
  private readonly toasts = inject(ToastService);

  /** The changes since the last read began. Without a list, anything can have changed. */
  private readonly news$ = new BehaviorSubject<Change[] | undefined>([]);
  private readAt = 0;
  /** When everything was last read, which makes up for all that was missed before. */
  private readonly allReadAt = new BehaviorSubject(0);

  private readonly due$ = this.news$.pipe(
    filter((news) => news?.length !== 0),
    take(1),
    switchMap(() => {
      const gap = GAP_MS - elapsedMs(this.readAt);
      return gap > 0 ? timer(gap) : of(0);
    }),
  );

  constructor(private readonly source: LiveSource<Change, Result>) {}

  follow(): Observable<Result> {
    const { changes$, take, read, failure, quiet } = this.source;
    const taken$ = take ? changes$.pipe(mergeMap(take)) : EMPTY;
    const opened$ = defer(() => {
      this.begin([]);
      return read();
    });
    const record$ = this.failedReads.untilAnswered(
      concat(opened$, merge(this.reloads(), taken$, this.askedAgain())),
      (error, isAsked) => {
        if (isAsked && !quiet) this.toasts.errorUnlessAnnounced(error);
        return failure(error);
      },
      (error, failures) => this.nextTry(error, failures),
    );
    return merge(record$, merge(this.changed(), this.missedSome()).pipe(ignoreElements()));
  }

  /** What is on show outlives a failure, unless the record is gone. */
  private reloads(): Observable<Result> {
    const { read, reload = read } = this.source;
    return this.due$.pipe(
      switchMap(() => {
        const [news = [], isJustRead] = [this.news$.value, this.isJustRead()];
        this.begin(news);
        return reload(news, isJustRead);
      }),
      retry({
        delay: (error: unknown, failures) => {
          if (hasStatus(error, 404)) return throwError(() => error);
          console.warn('What is on show could not be brought up to date.', error);
          // Whatever this reload was for is still to be read.
          return this.nextTry(error, failures, FIRST_PAUSE_MS).pipe(tap(() => this.readAnew()));
        },
        resetOnSuccess: true,
      }),
      repeat(),
    );
  }

  private begin(news: Change[]): void {
    this.readAt = Date.now();
    // A reload for known changes may bring only those, and so makes up for no missed messages.
    if (news.length === 0) this.allReadAt.next(this.readAt);
    this.news$.next([]);
  }

  /** A further change has a record that has failed read before its next try is due, unless the server is too busy. */
  private nextTry(error: unknown, failures: number, firstPauseMs?: number): Observable<boolean> {
    const nextTry$ = this.failedReads.nextTry(error, failures, firstPauseMs);
    if (isTooBusy(error)) return nextTry$;
    // What has changed by now can wait for that try.
    if (!isRefusal(error)) this.news$.next([]);
    return merge(nextTry$, this.due$.pipe(map(() => false)));
  }

  private changed(): Observable<unknown> {
    return this.source.changes$.pipe(
      tap((change) => this.news$.next(this.news$.value && [...this.news$.value, change])),
    );
  }

  private missedSome(): Observable<unknown> {
    const { seenIn = () => 'page' } = this.source;
    return this.allReadAt.pipe(
      switchMap(() => this.missed.whenDue(seenIn, (notice) => this.isConcernedBy(notice))),
      tap(() => this.news$.next(undefined)),
    );
  }

  private isConcernedBy({ isFirstJoin, hiddenMs }: Notice): boolean {
    const { isReadAtStart, isUnannounced } = this.source;
    if (hiddenMs !== undefined) return isUnannounced || hiddenMs >= LONG_HIDDEN_MS;
    // A phone that wakes may be seen first and join its channels seconds later.
    return !((isUnannounced || (isReadAtStart && isFirstJoin)) && this.isJustRead());
  }

  private askedAgain(): Observable<never> {
    const { seenIn = () => 'page' } = this.source;
    return this.failedReads.pageAsked$.pipe(
      filter(() => seenIn() === 'page'),
      tap(() => this.readAnew()),
      ignoreElements(),
    );
  }

  private readAnew(): void {
    this.readAt = 0;
    this.allReadAt.next(0);
    this.news$.next(undefined);
  }

  private isJustRead(): boolean {
    return elapsedMs(this.allReadAt.value) < JUST_READ_MS;
  }
}
