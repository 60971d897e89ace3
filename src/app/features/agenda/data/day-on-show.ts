import { inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { keepPlace } from '@core/navigation-history/place.service';
import { isSameLocalDay } from '@core/time/local-day';
import { Store } from '@ngrx/store';
import { map } from 'rxjs';

/** Whoever plans at midnight has not slept yet. */
const END_OF_NIGHT_MS = 4 * 60 * 60 * 1000;

/** Whether a night has passed since. Whoever picks up the phone in the morning wants the new day, whatever they looked at. */
const isFromToday = (time: number) => isSameLocalDay(time - END_OF_NIGHT_MS, Date.now() - END_OF_NIGHT_MS);

/** Gives the day on show, for a page that is read again, unless it was chosen on an earlier day. */
export function injectDayOnShow(select: (state: object) => number | undefined): () => number | undefined {
  const shown = toSignal(
    inject(Store)
      .select(select)
      .pipe(map((day) => ({ day, chosenAt: Date.now() }))),
    { requireSync: true },
  );
  return () => (isFromToday(shown().chosenAt) ? shown().day : undefined);
}

/** For the history entry, as phones load a page anew that was open overnight. */
export const noteToday = () => ({ leftAt: Date.now() });

/** The same for Back, Forward and a reload. */
export function injectHasDayPassed(): () => boolean {
  const timeLeft = keepPlace('left at', () => Date.now());
  return () => {
    const time = timeLeft() ?? (history.state as Partial<ReturnType<typeof noteToday>> | null)?.leftAt;
    return time !== undefined && !isFromToday(time);
  };
}
