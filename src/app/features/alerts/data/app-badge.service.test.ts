import { TestBed } from '@angular/core/testing';
import { NativeBridgeService } from '@core/device/native/native-bridge.service';
import { expect, test } from 'vitest';
import { AppBadgeService } from './app-badge.service';

test.each([
  { held: 'granted', answer: 'denied', count: 3, shown: [3] },
  { held: 'granted', answer: 'denied', count: 0, shown: ['cleared'] },
  { held: 'prompt', answer: 'granted', count: 3, shown: [3] },
  { held: 'prompt', answer: 'denied', count: 3, shown: [] },
])('the native badge, with the permission $held then $answer, for $count', async ({ held, answer, count, shown }) => {
  const calls: unknown[] = [];
  const Badge = {
    isSupported: () => ({ isSupported: true }),
    checkPermissions: () => ({ display: held }),
    requestPermissions: () => ({ display: answer }),
    set: (options: { count: number }) => calls.push(options.count),
    clear: () => calls.push('cleared'),
  };
  TestBed.overrideProvider(NativeBridgeService, { useValue: { isNative: true, badge: Promise.resolve({ Badge }) } });
  await TestBed.inject(AppBadgeService).setNativeBadge(count);
  expect(calls).toEqual(shown);
});
