import { Service } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import {
  BehaviorSubject,
  EMPTY,
  filter,
  fromEvent,
  merge,
  of,
  startWith,
  Subject,
  switchMap,
  take,
  timer,
  type Observable,
} from 'rxjs';
import type { SeenIn } from '../loading/seen-in';
import { spreadOut } from '../streams/spread-out';
import { WAITS } from '../streams/waits';
import { elapsedMs } from '../time/elapsed';

export interface Notice {
  /** The channel was joined for the first time. What is on show may have been read only moments before. */
  isFirstJoin?: boolean;
  /** Somebody is back at the page after so long. Absent when a channel was joined. */
  hiddenMs?: number;
}

/** A phone that wakes may join its channels again some seconds later. */
const JUST_BACK_MS = 10_000;
/** How long to wait for the channels, as some networks let no realtime connection through. */
const PATIENCE_MS = 10_000;

/** Says when what is on show may be out of date, so that it can be read again. */
@Service()
export class MissedMessagesService {
  /** For what asks the server for nothing. All else waits for its turn (`whenDue`). */
  readonly noticed = new Subject<Notice>();
  /** Whether the event's channel and the user's own are joined, so that all that is published for them is heard. */
  readonly isListening$ = new BehaviorSubject(false);

  /**
   * Emits once the user's channels are joined. Put it before the first read of what no page waits for. Read earlier, it
   * would have to be read again for what was published in between.
   */
  readonly whenListening$: Observable<unknown> = merge(
    this.isListening$.pipe(filter(Boolean)),
    timer(PATIENCE_MS),
  ).pipe(take(1));

  /** When somebody was last back at the page. */
  private backAt = 0;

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
   * Emits when it is time to read again for the notices that count: once for those that come together and, except for a
   * badge, not before somebody looks at the app.
   */
  whenDue(seenIn: () => SeenIn, counts: (notice: Notice) => boolean): Observable<unknown> {
    return this.noticed.pipe(
      filter(counts),
      switchMap((notice) => this.untilSeen(notice, seenIn)),
    );
  }

  private untilSeen({ isFirstJoin }: Notice, seenIn: () => SeenIn): Observable<unknown> {
    return fromEvent(document, 'visibilitychange').pipe(
      startWith(null),
      switchMap(() => {
        if (document.hidden && seenIn() !== 'badge') return EMPTY;
        // Phones start and wake one by one. But a whole hall loses its network at once.
        const isAlone = isFirstJoin || elapsedMs(this.backAt) < JUST_BACK_MS;
        const hallWait = seenIn() === 'page' ? WAITS.everybody : WAITS.aside;
        return of(null).pipe(spreadOut(isAlone ? WAITS.alone : hallWait));
      }),
      take(1),
    );
  }

  /** To be called when a channel is joined, since nothing is known of what was published on it before. */
  notice(notice: Notice = {}): void {
    if (notice.hiddenMs !== undefined) this.backAt = Date.now();
    this.noticed.next(notice);
  }
}
