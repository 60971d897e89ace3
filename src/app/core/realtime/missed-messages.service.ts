import { Service } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import {
  defer,
  EMPTY,
  filter,
  fromEvent,
  map,
  merge,
  of,
  startWith,
  Subject,
  switchMap,
  take,
  tap,
  type Observable,
} from 'rxjs';
import type { SeenIn } from '../loading/seen-in';
import { spreadOut } from '../streams/spread-out';
import { elapsedMs } from '../time/elapsed';

interface Notice {
  number: number;
  /** The channel was joined for the first time. What is on show may have been read only moments before. */
  isFirstJoin: boolean;
  /** Somebody is back at the page after so long. Absent when a channel was joined. */
  hiddenMs?: number;
}

/** What was known of the earlier one still holds: a user who is back may have missed something before the join, too. */
const together = (earlier: Notice, later: Notice): Notice => ({
  ...later,
  isFirstJoin: earlier.isFirstJoin && later.isFirstJoin,
  hiddenMs: later.hiddenMs ?? earlier.hiddenMs,
});

/** How long a hall that lost its network takes to catch up with what it is not looking at. */
const IN_TURN_MS = 15_000;
/**
 * Longer than a glance at another app. Users may have done something on another device meanwhile, which few messages
 * tell of. And a phone that has slept takes up to half a minute to notice that its connection is dead.
 */
const LONG_HIDDEN_MS = 30_000;

/** Says when what is on show may be out of date, so that it can be read again. */
@Service()
export class MissedMessagesService {
  private readonly noticed = new Subject<Notice>();
  /** A channel was joined, so messages may have been missed before. */
  readonly joined$ = this.noticed.pipe(filter(({ hiddenMs }) => hiddenMs === undefined));
  /** How many notices there were so far. Whatever was read as a whole since the last one lacks nothing. */
  count = 0;
  /** Whether the user's own channel is joined, so that what is published for them is heard. */
  isListening = false;

  constructor() {
    let hiddenAt = Date.now();
    fromEvent(document, 'visibilitychange')
      .pipe(takeUntilDestroyed())
      .subscribe(() => {
        if (document.hidden) hiddenAt = Date.now();
        else this.notice({ hiddenMs: elapsedMs(hiddenAt) });
      });
  }

  /**
   * Emits when it is time to read again: once for notices that come together and, except for a badge, not before
   * somebody looks at the app. What changes without a message (`isUnannounced`) is due after each glance at another app.
   */
  whenDue(seenIn: () => SeenIn, isUnannounced = false): Observable<Notice> {
    return defer(() => {
      let waiting: Notice | undefined;
      return this.noticed.pipe(
        filter(({ hiddenMs = Infinity }) => isUnannounced || hiddenMs >= LONG_HIDDEN_MS),
        map((notice) => (waiting = waiting ? together(waiting, notice) : notice)),
        switchMap((notice) => this.untilSeen(notice, seenIn)),
        tap(() => (waiting = undefined)),
      );
    });
  }

  private untilSeen(notice: Notice, seenIn: () => SeenIn): Observable<Notice> {
    return fromEvent(document, 'visibilitychange').pipe(
      startWith(null),
      switchMap(() => {
        if (document.hidden && seenIn() !== 'badge') return EMPTY;
        // Phones start one by one, so a first join need not hold back. But a whole hall loses its network at once.
        const isUrgent = seenIn() === 'page' || notice.isFirstJoin;
        return merge(
          of(notice).pipe(spreadOut(isUrgent ? undefined : IN_TURN_MS)),
          // A tap may be about to open what is out of date.
          fromEvent(document, 'click', { capture: true }),
        );
      }),
      take(1),
      map(() => notice),
    );
  }

  /** To be called when a channel is joined, since nothing is known of what was published on it before. */
  notice({ isFirstJoin = false, hiddenMs }: Partial<Notice> = {}): void {
    this.noticed.next({ number: ++this.count, isFirstJoin, hiddenMs });
  }
}
