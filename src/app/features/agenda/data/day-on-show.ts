import { inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { keepPlace } from '@core/navigation-history/place.service';
import { isSameLocalDay } from '@core/time/local-day';
import { Store } from '@ngrx/store';
import { map } from 'rxjs';

/** At four in the morning: whoever plans at midnight has not slept yet. */
const END_OF_NIGHT_MS = 4 * 60 * 60 * 1000;

/** Whether no night has passed since. */
const isFromToday = (time: number) => isSameLocalDay(time - END_OF_NIGHT_MS, Date.now() - END_OF_NIGHT_MS);

/**
 * Gives the day on show, for a page that is read again. It gives none if a night has passed since that was chosen:
 * whoever picks up the phone in the morning wants the new day, whichever they have planned in the evening.
 */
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
export const noteTime = () => ({ shownAt: Date.now() });

/** The same for Back, Forward and a reload: whether a night has passed since the page was on show. */
export function injectHasDayPassed(): () => boolean {
  const timeLeft = keepPlace('shown at', () => Date.now());
  return () => {
    const time = timeLeft() ?? (history.state as Partial<ReturnType<typeof noteTime>> | null)?.shownAt;
    return time !== undefined && !isFromToday(time);
  };
}
