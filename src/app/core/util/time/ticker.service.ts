import { inject, Service, type Signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { filter, interval, map, merge, share, startWith, take, type Observable } from 'rxjs';
import { becomesVisible$ } from '../streams/becomes-visible';

/** The app's clock: one timer a period however many listen, and none while nobody does. */
@Service()
export class TickerService {
  private readonly ticks = new Map<number, Observable<unknown>>();

  /** The time in milliseconds: at once, then every period. */
  every(periodMs: number): Observable<number> {
    const tick$ = this.ticks.get(periodMs) ?? this.createTicks(periodMs);
    this.ticks.set(periodMs, tick$);
    return tick$.pipe(
      startWith(null),
      map(() => Date.now()),
    );
  }

  /** Emits once the clock has reached a time: at once if it has, never if that is no time at all. */
  whenDue(time: number): Observable<number> {
    return this.every(1000).pipe(
      filter((now) => now >= time),
      take(1),
    );
  }

  private createTicks(periodMs: number): Observable<unknown> {
    // Timers sleep with the phone, so catch up as soon as the page is seen again.
    return merge(interval(periodMs), becomesVisible$).pipe(share());
  }
}

/** The time in milliseconds, kept current for the life of the caller. */
export function injectNow(periodMs = 10_000): Signal<number> {
  return toSignal(inject(TickerService).every(periodMs), { requireSync: true });
}
