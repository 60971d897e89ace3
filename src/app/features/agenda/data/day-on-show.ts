import { inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { keepPlace } from '@core/navigation-history/place.service';
import { isSameLocalDay } from '@core/time/local-day';
import { Store } from '@ngrx/store';
import { map } from 'rxjs';

const isToday = (day = 0) => isSameLocalDay(day, Date.now());

/**
 * Gives the day on show, for a page that is read again. It gives none if that day was on show while it was today, and
 * has passed: whoever picks up the phone in the morning wants the new day.
 */
export function injectDayOnShow(select: (state: object) => number | undefined): () => number | undefined {
  const shown = toSignal(
    inject(Store)
      .select(select)
      .pipe(map((day) => ({ day, wasToday: isToday(day) }))),
    { requireSync: true },
  );
  return () => {
    const visit = shown();
    visit.wasToday ||= isToday(visit.day);
    return visit.wasToday && !isToday(visit.day) ? undefined : visit.day;
  };
}

/** For the history entry, as phones load a page anew that was open overnight. */
export const noteToday = (day?: number) => ({ today: isToday(day) ? day : undefined });

/** The same for Back, Forward and a reload: whether the page was left on a day that was today then, and has passed. */
export function injectHasDayPassed(shown: () => number | undefined): () => boolean {
  const dayLeft = keepPlace('today', () => (isToday(shown()) ? shown() : undefined));
  return () => {
    const day = dayLeft() ?? (history.state as Partial<ReturnType<typeof noteToday>> | null)?.today;
    return day !== undefined && !isToday(day);
  };
}
