import { inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { keepPageState } from '@core/navigation/history/page-state.service';
import { isSameLocalDay } from '@core/util/time/local-day';
import { Store } from '@ngrx/store';
import { map } from 'rxjs';

/** For the user, a new day starts at 4 a.m., not at midnight. */
const DAY_START_MS = 4 * 60 * 60 * 1000;

const isFromToday = (time: number) => isSameLocalDay(time - DAY_START_MS, Date.now() - DAY_START_MS);

/**
 * Returns a getter for the day to show after a reload: the selected day, or `undefined` if it was selected before
 * today. So a page that was open overnight shows the new day in the morning.
 */
export function injectVisibleDay(select: (state: object) => number | undefined): () => number | undefined {
  const selection = toSignal(
    inject(Store)
      .select(select)
      .pipe(map((day) => ({ day, selectedAt: Date.now() }))),
    { requireSync: true },
  );
  return () => (isFromToday(selection().selectedAt) ? selection().day : undefined);
}

/**
 * Creates the history state that stores when a page was shown. This state survives a reload, for example when a phone
 * reloads the page the next morning.
 */
export const createShownAtState = () => ({ shownAt: Date.now() });

/**
 * Returns a function that checks whether the user has returned to a page that was last shown on an earlier day: with
 * the Back or Forward button or, if the page stores `createShownAtState`, through a reload.
 */
export function injectHasDayPassed(): () => boolean {
  const closedAt = keepPageState('shown at', () => Date.now());
  return () => {
    const time = closedAt() ?? (history.state as Partial<ReturnType<typeof createShownAtState>> | null)?.shownAt;
    return time !== undefined && !isFromToday(time);
  };
}
