import { Service } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { EMPTY, fromEvent, map, merge, of, startWith, Subject, switchMap, take, type Observable } from 'rxjs';
import type { SeenIn } from '../loading/seen-in';
import { spreadOut } from '../streams/spread-out';

interface Notice {
  /** The channel was joined for the first time. What is on show may have been read only moments before. */
  isFirstJoin: boolean;
}

/** How long a hall that lost its network takes to catch up with what it is not looking at. */
const IN_TURN_MS = 15_000;
/** Long enough to have done something on another device. Whoever only glances at another app costs nothing. */
const LONG_HIDDEN_MS = 30_000;

/** Says when messages may have been missed, so that what is on show can be read again. */
@Service()
export class MissedMessagesService {
  private readonly noticed = new Subject<Notice>();
  readonly noticed$ = this.noticed.asObservable();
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
        // The connection may have lasted. But no message tells users what they have done themselves on another device.
        else if (Date.now() - hiddenAt > LONG_HIDDEN_MS) this.notice();
      });
  }

  /**
   * Emits when it is time to read again: once for notices that come together and, except for a badge, not before
   * somebody looks at the app.
   */
  whenDue(seenIn: () => SeenIn): Observable<Notice> {
    return this.noticed.pipe(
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
  notice({ isFirstJoin = false } = {}): void {
    this.count++;
    this.noticed.next({ isFirstJoin });
  }
}
