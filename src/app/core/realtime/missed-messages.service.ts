import { Service } from '@angular/core';
import { EMPTY, fromEvent, map, merge, of, startWith, Subject, switchMap, take, type Observable } from 'rxjs';
import type { SeenIn } from '../loading/seen-in';
import { spreadOut } from '../streams/spread-out';

interface Notice {
  /** Of a channel: what is on show may have been read moments before. */
  isFirstJoin: boolean;
}

/** How long a hall that lost its network takes to catch up with what it is not looking at. */
const IN_TURN_MS = 15_000;

/** Says when messages may have been missed, so that what is on show can be read again. */
@Service()
export class MissedMessagesService {
  private readonly noticed = new Subject<Notice>();
  readonly noticed$ = this.noticed.asObservable();
  /** Of all notices so far. Whatever was read whole since the last one lacks nothing. */
  count = 0;
  /** Whether the user's own channel is joined, so that what is published for them is heard. */
  isListening = false;

  /** Once for notices that come together, and not before somebody looks. */
  whenDue(seenIn: () => SeenIn): Observable<Notice> {
    return this.noticed.pipe(
      switchMap((notice) =>
        fromEvent(document, 'visibilitychange').pipe(
          startWith(null),
          switchMap(() => {
            if (document.hidden && seenIn() !== 'badge') return EMPTY;
            // A hall loses its network at once, but starts phone by phone.
            const isUrgent = seenIn() === 'page' || notice.isFirstJoin;
            return merge(
              of(notice).pipe(spreadOut(isUrgent ? undefined : IN_TURN_MS)),
              // What is out of date may be about to open.
              fromEvent(document, 'click', { capture: true }),
            );
          }),
          take(1),
          map(() => notice),
        ),
      ),
    );
  }

  /** For whoever joins a channel: nothing is known of what was published on it until now. */
  notice({ isFirstJoin = false } = {}): void {
    this.count++;
    this.noticed.next({ isFirstJoin });
  }
}
