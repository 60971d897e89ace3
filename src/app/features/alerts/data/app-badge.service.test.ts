import { TestBed } from '@angular/core/testing';
import { NativeBridgeService } from '@core/device/native/native-bridge.service';
import { expect, test } from 'vitest';
import { AppBadgeService } from './app-badge.service';

test.each([
  { permission: 'granted', answer: 'denied', count: 3, shown: [3] },
  { permission: 'granted', answer: 'denied', count: 0, shown: ['cleared'] },
  { permission: 'prompt', answer: 'granted', count: 3, shown: [3] },
  { permission: 'prompt', answer: 'denied', count: 3, shown: [] },
])(
  'sets the native badge for $count alerts, if the permission is $permission and the user’s answer $answer',
  async ({ permission, answer, count, shown }) => {
    const calls: unknown[] = [];
    const Badge = {
      isSupported: () => ({ isSupported: true }),
      checkPermissions: () => ({ display: permission }),
      requestPermissions: () => ({ display: answer }),
      set: (options: { count: number }) => calls.push(options.count),
      clear: () => calls.push('cleared'),
    };
    TestBed.overrideProvider(NativeBridgeService, { useValue: { isNative: true, badge: Promise.resolve({ Badge }) } });
    await TestBed.inject(AppBadgeService).setNativeBadge(count);
    expect(calls).toEqual(shown);
  },
);
