import { Service } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { EMPTY, filter, fromEvent, map, merge, of, startWith, Subject, switchMap, take, type Observable } from 'rxjs';
import type { SeenIn } from '../loading/seen-in';
import { spreadOut } from '../streams/spread-out';

interface Notice {
  number: number;
  /** The channel was joined for the first time. What is on show may have been read only moments before. */
  isFirstJoin: boolean;
  /** Somebody is back at the page after so long. Absent when a channel was joined. */
  hiddenMs?: number;
}

/**
 * Which changes to a record no message tells of. If it is all of them, they are looked for whenever the page is seen
 * again. If it is only some, that waits until the page was hidden for longer than a glance at another app takes.
 */
export type Unannounced = 'all' | 'some';

/** How long a hall that lost its network takes to catch up with what it is not looking at. */
const IN_TURN_MS = 15_000;
/**
 * A phone that has slept may take half a minute to notice that its connection is dead. For up to two minutes nothing is
 * lost, as missed messages are sent again. After that, what they told of is read at once, too.
 */
const HIDDEN_LONG_ENOUGH_MS = { all: 0, some: 30_000, none: 120_000 };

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
        else this.notice({ hiddenMs: Date.now() - hiddenAt });
      });
  }

  /**
   * Emits when it is time to read again: once for notices that come together and, except for a badge, not before
   * somebody looks at the app.
   */
  whenDue(seenIn: () => SeenIn, unannounced: Unannounced | 'none' = 'none'): Observable<Notice> {
    return this.noticed.pipe(
      filter(({ hiddenMs = Infinity }) => hiddenMs >= HIDDEN_LONG_ENOUGH_MS[unannounced]),
      switchMap((notice) =>
        fromEvent(document, 'visibilitychange').pipe(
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
        ),
      ),
    );
  }

  /** To be called when a channel is joined, since nothing is known of what was published on it before. */
  notice({ isFirstJoin = false, hiddenMs }: Partial<Notice> = {}): void {
    this.noticed.next({ number: ++this.count, isFirstJoin, hiddenMs });
  }
}
