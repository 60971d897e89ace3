import { TestBed } from '@angular/core/testing';
import { EnvironmentService } from '@core/app/environment/environment.service';
import { NativeBridgeService } from '@core/device/native/native-bridge.service';
import { provideStore } from '@ngrx/store';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { PushNotificationsService } from './push-notifications.service';

function register({ isNative = true, os_app = 'own' }) {
  const initialize = vi.fn();
  const getIdAsync = vi.fn().mockResolvedValueOnce(null).mockRejectedValueOnce(new Error()).mockResolvedValue('user');
  const plugin = {
    initialize,
    // The user never answers the prompt.
    Notifications: { requestPermission: () => new Promise(vi.fn()) },
    User: { pushSubscription: { getIdAsync } },
  };
  TestBed.configureTestingModule({
    providers: [
      provideStore(),
      { provide: NativeBridgeService, useValue: { isNative, push: { default: plugin } } },
      { provide: EnvironmentService, useValue: { PELVARO_ONE_SIGNAL_KEY: 'shared' } },
    ],
  });
  const ids: (string | null)[] = [];
  TestBed.inject(PushNotificationsService)
    .initialise({ url_name: 'demo', os_app })
    .subscribe((id) => ids.push(id));
  return { ids, initialize, getIdAsync };
}

describe('push registration', () => {
  beforeEach(() => {
    localStorage.clear();
    vi.useFakeTimers();
  });
  afterEach(() => {
    vi.useRealTimers();
    localStorage.clear();
  });

  it('polls until the device has an id', async () => {
    const { ids, getIdAsync } = register({});
    await vi.advanceTimersByTimeAsync(14_999);
    expect(ids).toEqual([]);
    await vi.advanceTimersByTimeAsync(60_000);
    expect([ids, getIdAsync.mock.calls.length]).toEqual([['user'], 3]);
  });

  it.each([
    ['in a browser', { isNative: false }, {}, null, undefined],
    ['without a push app', { os_app: '' }, {}, null, undefined],
    [
      'through a portal',
      {},
      { 'demo-portal-config': '{"portal":"p","target":"demo","oneSignalUserId":"parent"}' },
      'parent',
      undefined,
    ],
    ['in the container', {}, { 'pv-container-new': '{"$$_":"demo"}' }, 'user', 'shared'],
  ])('emits the push id %s', async (_, options, stored: Record<string, string>, id, appId) => {
    Object.assign(localStorage, stored);
    const { ids, initialize } = register(options);
    await vi.advanceTimersByTimeAsync(15_000);
    expect([ids, initialize.mock.lastCall?.[0]]).toEqual([[id], appId]);
  });
});
