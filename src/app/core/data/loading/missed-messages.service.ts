import { Service } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { DELAYS } from '@core/util/streams/delays';
import { stagger } from '@core/util/streams/stagger';
import { elapsedMs } from '@core/util/time/elapsed';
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
import type { SeenIn } from './seen-in';

/** A period in which realtime messages may have been missed. */
export interface MessageGap {
  /** Whether the channel was joined for the first time. The visible data may then be only moments old. */
  isFirstJoin?: boolean;
  /** How long the page was hidden. Absent if the gap was reported because a channel was joined. */
  hiddenMs?: number;
}

/** How long a phone can take to rejoin its channels after it wakes. */
const MAX_REJOIN_MS = 10_000;
/** Limits the wait for the channels, because some networks block realtime connections. */
const JOIN_TIMEOUT_MS = 10_000;

/** Detects when realtime messages may have been missed, so that the visible data can be reloaded. */
@Service()
export class MissedMessagesService {
  /**
   * Emits each gap immediately. To send a request after a gap, use `whenReloadDue` instead, which spreads the requests
   * of all clients over time.
   */
  readonly gaps = new Subject<MessageGap>();
  /** Whether the event's channel and the user's own channel are joined. While they are, no message is missed. */
  readonly isListening$ = new BehaviorSubject(false);

  /**
   * Emits when the channels have been joined, or after a timeout. Wait for this before the first read of background
   * data. Otherwise, the data must be reloaded after joining, because messages may have been missed.
   */
  readonly whenListening$: Observable<unknown> = merge(
    this.isListening$.pipe(filter(Boolean)),
    timer(JOIN_TIMEOUT_MS),
  ).pipe(take(1));

  private becameVisibleAt = 0;

  constructor() {
    let hiddenAt = Date.now();
    fromEvent(document, 'visibilitychange')
      .pipe(takeUntilDestroyed())
      .subscribe(() => {
        if (document.hidden) hiddenAt = Date.now();
        else this.reportGap({ hiddenMs: elapsedMs(hiddenAt) });
      });
  }

  /**
   * Emits when a reload is due after a relevant gap. Several gaps in a row cause only one reload. While the app is
   * hidden, only badges reload.
   */
  whenReloadDue(seenIn: () => SeenIn, isRelevant: (gap: MessageGap) => boolean): Observable<unknown> {
    return this.gaps.pipe(
      filter(isRelevant),
      switchMap((gap) => this.whenVisible(gap, seenIn)),
    );
  }

  private whenVisible({ isFirstJoin }: MessageGap, seenIn: () => SeenIn): Observable<unknown> {
    return fromEvent(document, 'visibilitychange').pipe(
      startWith(null),
      switchMap(() => {
        if (document.hidden && seenIn() !== 'badge') return EMPTY;
        // Delays the reload only briefly if the app has just started or the phone has just woken, because few other
        // clients do so at the same moment. But a network failure disconnects all clients simultaneously, so they need
        // a longer delay.
        const isOnlyThisClient = isFirstJoin || elapsedMs(this.becameVisibleAt) < MAX_REJOIN_MS;
        const delayForAll = seenIn() === 'page' ? DELAYS.page : DELAYS.background;
        return of(null).pipe(stagger(isOnlyThisClient ? DELAYS.fewClients : delayForAll));
      }),
      take(1),
    );
  }

  /** Call when a channel is joined, because earlier messages on it were missed. */
  reportGap(gap: MessageGap = {}): void {
    if (gap.hiddenMs !== undefined) this.becameVisibleAt = Date.now();
    this.gaps.next(gap);
  }
}
