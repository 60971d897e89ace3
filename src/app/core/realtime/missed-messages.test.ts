import { DestroyRef } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { TestBed } from '@angular/core/testing';
import { setUpStore } from '@testing/store-test-bed';
import { NEVER, of } from 'rxjs';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { LiveReader } from '../loading/live-reader.service';
import type { SeenIn } from '../loading/seen-in';
import { untilTurn, WAITS } from '../streams/waits';
import { MissedMessagesService } from './missed-messages.service';

beforeEach(() => {
  vi.useFakeTimers();
  setUpStore();
});
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

/** Counts when a record is read again, in seconds. */
function follow(seenIn: SeenIn, isUnannounced = false) {
  const moments: number[] = [];
  const began = Date.now();
  TestBed.inject(LiveReader)
    .follow({
      changes$: NEVER,
      read: () => of(null),
      reload: () => of(moments.push((Date.now() - began) / 1000)),
      seenIn: () => seenIn,
      isUnannounced,
      failure: () => null,
    })
    .pipe(takeUntilDestroyed(TestBed.inject(DestroyRef)))
    .subscribe();
  return moments;
}

function loseConnection(seenIn: SeenIn, { isFirstJoin = false } = {}) {
  const missed = TestBed.inject(MissedMessagesService);
  const moments = follow(seenIn);
  missed.notice({ isFirstJoin });
  missed.notice({ isFirstJoin });
  return moments;
}

test.each<[SeenIn, boolean, number]>([
  ['page', false, 10],
  ['frame', false, 60],
  ['badge', false, 60],
  ['frame', true, 2],
])('what is seen in the %s catches up once; after a first join (%s) within %d s', (seenIn, isFirstJoin, seconds) => {
  const moments = loseConnection(seenIn, { isFirstJoin });
  vi.advanceTimersByTime(seconds * 1000);
  expect(moments).toHaveLength(1);
  vi.advanceTimersByTime(60_000);
  expect(moments).toHaveLength(1);
});

test('a tap asks for what would otherwise wait its turn', () => {
  // Its turn has just passed.
  vi.advanceTimersByTime(untilTurn(WAITS.aside) + 1);
  const moments = loseConnection('badge');
  vi.advanceTimersByTime(1000);
  document.body.click();
  vi.advanceTimersByTime(60_000);
  expect(moments).toEqual([1]);
});

test('a hidden page costs nothing but its badges, until somebody looks', () => {
  const hidden = vi.spyOn(document, 'hidden', 'get').mockReturnValue(true);
  const [page, badge] = [loseConnection('page'), loseConnection('badge')];
  vi.advanceTimersByTime(600_000);
  expect([page.length, badge.length]).toEqual([0, 1]);

  hidden.mockReturnValue(false);
  document.dispatchEvent(new Event('visibilitychange'));
  vi.advanceTimersByTime(2000);
  expect(page).toHaveLength(1);
});

test('a clock that was put back while nobody looked stops nothing', () => {
  const moments = follow('page');
  const hidden = vi.spyOn(document, 'hidden', 'get');
  for (const isHidden of [true, false]) {
    hidden.mockReturnValue(isHidden);
    document.dispatchEvent(new Event('visibilitychange'));
    vi.setSystemTime(Date.now() - 3_600_000);
  }
  vi.advanceTimersByTime(60_000);
  expect(moments).toHaveLength(1);
});

test.each([
  [5, true, 1],
  [5, false, 0],
  [60, false, 1],
])('after %d s out of sight, what is unannounced (%s) is read %d times', (seconds, isUnannounced, reads) => {
  const moments = follow('page', isUnannounced);
  const hidden = vi.spyOn(document, 'hidden', 'get');
  for (const isHidden of [true, false]) {
    hidden.mockReturnValue(isHidden);
    document.dispatchEvent(new Event('visibilitychange'));
    vi.advanceTimersByTime(seconds * 1000);
  }
  expect(moments).toHaveLength(reads);
});
