import { inject, Service, type Signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { filter, interval, map, merge, share, startWith, take, type Observable } from 'rxjs';
import { becomesVisible$ } from '../streams/becomes-visible';

/** A shared clock: one timer for each period, and none without subscribers. */
@Service()
export class TickerService {
  private readonly ticks = new Map<number, Observable<unknown>>();

  /** Emits the time in milliseconds immediately, and then after each period. */
  every(periodMs: number): Observable<number> {
    const tick$ = this.ticks.get(periodMs) ?? this.createTicks(periodMs);
    this.ticks.set(periodMs, tick$);
    return tick$.pipe(
      startWith(null),
      map(() => Date.now()),
    );
  }

  /** Emits when the given time is reached, or immediately if it has passed. Never emits for `NaN`. */
  whenDue(time: number): Observable<number> {
    return this.every(1000).pipe(
      filter((now) => now >= time),
      take(1),
    );
  }

  private createTicks(periodMs: number): Observable<unknown> {
    // Timers stop while the phone sleeps, so this also emits when the page becomes visible.
    return merge(interval(periodMs), becomesVisible$).pipe(share());
  }
}

/** The current time in milliseconds, as a signal that updates until the caller is destroyed. */
export function injectNow(periodMs = 10_000): Signal<number> {
  return toSignal(inject(TickerService).every(periodMs), { requireSync: true });
}
