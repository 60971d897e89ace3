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
 * Returns a getter for the day to show after a reload: the visible day, or `undefined` if the user selected that day
 * before last night. So a page that was open overnight shows the new day in the morning.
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
 * The time at which a page was shown, for the state of its history entry. If a phone reloads the page after a night,
 * this state still exists.
 */
export const createShownAtState = () => ({ shownAt: Date.now() });

/**
 * Whether a night has passed since the page was last visible, for a page that the user reopens with the browser's Back,
 * Forward or reload button.
 */
export function injectHasDayPassed(): () => boolean {
  const closedAt = keepPageState('shown at', () => Date.now());
  return () => {
    const time = closedAt() ?? (history.state as Partial<ReturnType<typeof createShownAtState>> | null)?.shownAt;
    return time !== undefined && !isFromToday(time);
  };
}
