import { inject, Service } from '@angular/core';
import { catchError, defer, EMPTY, filter, merge, of, startWith, Subject, switchMap, tap, type Observable } from 'rxjs';
import { hasStatus, isRefusal, NoAnswerYet } from '../http/http-status';
import { ToastService } from '../notifications/toast.service';
import { AUDIENCE_RELOAD_GAP_MS, coalesceReloads } from '../realtime/coalesce-reloads';
import { MissedMessagesService } from '../realtime/missed-messages.service';
import { FIRST_PAUSE_MS } from '../streams/growing-pause';
import { elapsedMs } from '../time/elapsed';
import { FailedReads } from './failed-reads.service';
import { PageReads } from './page-reads.service';
import type { SeenIn } from './seen-in';

const JUST_READ_MS = 10_000;

interface LiveSource<Change, Result> {
  changes$: Observable<Change>;
  read: () => Observable<Result>;
  /**
   * Reads again, given the changes since the last answer. An empty list means that anything can have changed.
   * `isJustRead` says that the last read was only seconds ago, as it is when the channel is joined.
   */
  reload?: (changes: Change[], isJustRead: boolean) => Observable<Result>;
  /** Where the record is seen, which decides how soon missed messages are made up for. On a page, unless given; with `isReadAtStart`, around it. */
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
  private readonly failedReads = inject(FailedReads);
  private readonly pageReads = inject(PageReads);
  private readonly missed = inject(MissedMessagesService);
  private readonly toasts = inject(ToastService);

  /** Reads at once, and again after changes for as long as it is followed. */
  follow<Change, Result>(source: LiveSource<Change, Result>): Observable<Result> {
    return defer(() => new LiveRecord(source, this.failedReads, this.pageReads, this.missed, this.toasts).follow());
  }
}

class LiveRecord<Change, Result> {
  private isOnShow = false;
  /** Why it is read while there is nothing to show. */
  private occasion: 'opened' | 'asked for' | 'by itself' = 'opened';
  /** The changes since the last read. Without a list, anything can have changed. */
  private news?: Change[] = [];
  private readAt = 0;
  /** The count of `MissedMessagesService` when everything was last read. Earlier notices need no other read. */
  private noticesCovered = -1;
  private failures = 0;
  /** The error of each read, or nothing if it was answered. */
  private readonly outcomes = new Subject<unknown>();

  constructor(
    private readonly source: LiveSource<Change, Result>,
    private readonly failedReads: FailedReads,
    private readonly pageReads: PageReads,
    private readonly missed: MissedMessagesService,
    private readonly toasts: ToastService,
  ) {}

  follow(): Observable<Result> {
    return merge(this.changed(), this.missedSome(), this.askedAgain(), this.triedAgain()).pipe(
      startWith(null),
      coalesceReloads(() => defer(() => this.read()), AUDIENCE_RELOAD_GAP_MS),
    );
  }

  private changed(): Observable<unknown> {
    return this.source.changes$.pipe(tap((change) => this.news?.push(change)));
  }

  private missedSome(): Observable<unknown> {
    const { isReadAtStart, seenIn = () => (isReadAtStart ? 'frame' : 'page'), isUnannounced } = this.source;
    return this.missed.whenDue(seenIn, isUnannounced).pipe(
      filter(({ number }) => number > this.noticesCovered),
      filter(({ isFirstJoin, hiddenMs }) => {
        // A phone that wakes may be seen first and join its channels seconds later.
        const lacksNothing = isUnannounced ? hiddenMs === undefined : isReadAtStart && isFirstJoin;
        return !(lacksNothing && this.isJustRead());
      }),
      tap(() => (this.news = undefined)),
    );
  }

  private askedAgain(): Observable<unknown> {
    const { isReadAtStart, seenIn = () => 'page' } = this.source;
    return this.pageReads.again$.pipe(
      filter(() => this.isOnShow && !isReadAtStart && seenIn() === 'page'),
      tap(() => ([this.news, this.readAt] = [undefined, 0])),
    );
  }

  private triedAgain(): Observable<unknown> {
    const nextTry = (error: unknown) =>
      this.failedReads.nextTry(error, ++this.failures, this.isOnShow ? FIRST_PAUSE_MS : undefined);
    return this.outcomes.pipe(
      switchMap((error) => (error ? nextTry(error) : EMPTY)),
      tap((isAsked) => (this.occasion = isAsked ? 'asked for' : 'by itself')),
    );
  }

  private read(): Observable<Result> {
    const request$ = this.isOnShow ? this.reload() : this.readWhole();
    [this.news, this.readAt] = [[], Date.now()];
    const answer$ = request$.pipe(
      tap(() => {
        [this.isOnShow, this.failures] = [true, 0];
        this.outcomes.next(undefined);
      }),
    );
    return this.failedReads
      .patiently(answer$, (isAskedAgain) => this.onSilence(isAskedAgain))
      .pipe(catchError((error: unknown) => this.onFailure(error)));
  }

  private readWhole(): Observable<Result> {
    this.noticesCovered = this.missed.count;
    const answer$ = this.source.read();
    return this.occasion === 'opened' ? answer$ : this.failedReads.again(answer$, this.occasion === 'asked for');
  }

  private reload(): Observable<Result> {
    const { read, reload = read } = this.source;
    const known = this.news ?? [];
    // A reload for known changes may bring only those, and so makes up for no missed messages.
    if (known.length === 0) this.noticesCovered = this.missed.count;
    return reload(known, this.isJustRead());
  }

  private isJustRead(): boolean {
    return elapsedMs(this.readAt) < JUST_READ_MS;
  }

  private onSilence(isAskedAgain: boolean): Observable<Result> {
    if (this.isOnShow) return EMPTY;
    if (isAskedAgain) this.occasion = 'asked for';
    return this.tell(new NoAnswerYet());
  }

  private onFailure(error: unknown): Observable<Result> {
    this.noticesCovered = -1;
    // A read that has failed at the start is not repeated when the channel is joined, as it has a next try of its own.
    if (this.isOnShow) this.readAt = 0;
    this.outcomes.next(error);
    if (this.isOnShow && !hasStatus(error, 404)) {
      console.warn('What is on show could not be brought up to date.', error);
      // Whatever this reload was for is still to be read.
      this.news = undefined;
      return EMPTY;
    }
    return this.tell(error);
  }

  private tell(error: unknown): Observable<Result> {
    const { failure, quiet } = this.source;
    const isAwaited = !this.isOnShow && this.occasion !== 'by itself';
    if (isAwaited && !quiet) this.toasts.errorUnlessAnnounced(error);
    // A failure is told once. If a repeat that nobody has asked for is lost too, nothing has changed.
    const isNews = this.isOnShow || isAwaited || isRefusal(error);
    [this.isOnShow, this.occasion] = [false, 'by itself'];
    return isNews ? of(failure(error)) : EMPTY;
  }
}
