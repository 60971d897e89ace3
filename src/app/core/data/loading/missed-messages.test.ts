import { DestroyRef } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { TestBed } from '@angular/core/testing';
import { staggeredDelay, DELAYS } from '@core/util/streams/delays';
import { setUpStore } from '@testing/store-test-bed';
import { NEVER, of } from 'rxjs';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { LiveReader } from './live-reader.service';
import { MissedMessagesService } from './missed-messages.service';
import type { SeenIn } from './seen-in';

beforeEach(() => {
  vi.useFakeTimers();
  setUpStore();
});
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

/** Returns the times at which a record is reloaded, in seconds. */
function trackReloads(seenIn: SeenIn, isUnannounced = false) {
  const reloads: number[] = [];
  const startedAt = Date.now();
  TestBed.inject(LiveReader)
    .watchRecord({
      changes$: NEVER,
      read: () => of(null),
      reload: () => of(reloads.push((Date.now() - startedAt) / 1000)),
      seenIn: () => seenIn,
      isUnannounced,
      failure: () => null,
    })
    .pipe(takeUntilDestroyed(TestBed.inject(DestroyRef)))
    .subscribe();
  return reloads;
}

function loseConnection(seenIn: SeenIn, { isFirstJoin = false } = {}) {
  const missedMessages = TestBed.inject(MissedMessagesService);
  const reloads = trackReloads(seenIn);
  missedMessages.reportGap({ isFirstJoin });
  missedMessages.reportGap({ isFirstJoin });
  return reloads;
}

test.each<[SeenIn, boolean, number]>([
  ['page', false, 10],
  ['layout', false, 60],
  ['badge', false, 60],
  ['layout', true, 2],
])('after a gap, a record in the %s (first join: %s) reloads once, within %d s', (seenIn, isFirstJoin, seconds) => {
  const reloads = loseConnection(seenIn, { isFirstJoin });
  vi.advanceTimersByTime(seconds * 1000);
  expect(reloads).toHaveLength(1);
  vi.advanceTimersByTime(60_000);
  expect(reloads).toHaveLength(1);
});

test('a tap starts a delayed reload immediately', () => {
  // This client may reload only once a minute, at a random second (`staggeredDelay`). Sets the clock to just after that
  // second, so that only the tap can start a reload within the next minute.
  vi.advanceTimersByTime(staggeredDelay(DELAYS.background) + 1);
  const reloads = loseConnection('badge');
  vi.advanceTimersByTime(1000);
  document.body.click();
  vi.advanceTimersByTime(60_000);
  expect(reloads).toEqual([1]);
});

test('while the app is hidden, only badges reload, and the page reloads once it is visible', () => {
  const hidden = vi.spyOn(document, 'hidden', 'get').mockReturnValue(true);
  const page = loseConnection('page');
  const badge = loseConnection('badge');
  vi.advanceTimersByTime(600_000);
  expect([page.length, badge.length]).toEqual([0, 1]);

  hidden.mockReturnValue(false);
  document.dispatchEvent(new Event('visibilitychange'));
  vi.advanceTimersByTime(2000);
  expect(page).toHaveLength(1);
});

test('a page reloads once it is visible, even if the device’s clock was set back meanwhile', () => {
  const reloads = trackReloads('page');
  const hidden = vi.spyOn(document, 'hidden', 'get');
  for (const isHidden of [true, false]) {
    hidden.mockReturnValue(isHidden);
    document.dispatchEvent(new Event('visibilitychange'));
    vi.setSystemTime(Date.now() - 3_600_000);
  }
  vi.advanceTimersByTime(60_000);
  expect(reloads).toHaveLength(1);
});

test.each([
  [5, true, 1],
  [5, false, 0],
  [60, false, 1],
])('after %d s in the background, a page (isUnannounced: %s) reloads %d times', (seconds, isUnannounced, count) => {
  const reloads = trackReloads('page', isUnannounced);
  const hidden = vi.spyOn(document, 'hidden', 'get');
  for (const isHidden of [true, false]) {
    hidden.mockReturnValue(isHidden);
    document.dispatchEvent(new Event('visibilitychange'));
    vi.advanceTimersByTime(seconds * 1000);
  }
  expect(reloads).toHaveLength(count);
});
