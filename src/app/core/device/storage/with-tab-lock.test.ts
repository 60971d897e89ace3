import { firstValueFrom, Subject } from 'rxjs';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { withTabLock } from './with-tab-lock';

/** Waits until messages between tabs, and their replies, have arrived. Fake timers don't affect these. */
async function settle(): Promise<void> {
  for (let message = 0; message < 3; message++) {
    const from = new BroadcastChannel('settle');
    const to = new BroadcastChannel('settle');
    await new Promise((arrived) => {
      to.onmessage = arrived;
      from.postMessage('');
    });
    from.close();
    to.close();
  }
}

describe('withTabLock', () => {
  beforeEach(() => void vi.useFakeTimers());
  afterEach(() => void vi.useRealTimers());

  const pass = async (minutes: number) => {
    for (let step = 0; step < minutes * 12; step++) {
      await vi.advanceTimersByTimeAsync(5000);
      await settle();
    }
  };

  it('waits for a slow tab for as long as it is working', async () => {
    const response$ = new Subject<string>();
    const first = withTabLock(navigator.locks, 'slow', () => firstValueFrom(response$));
    const others = [1, 2].map((tab) => ({ tab, work: vi.fn((hasWaited: boolean) => Promise.resolve(hasWaited)) }));
    const results = others.map(({ work }) => withTabLock(navigator.locks, 'slow', work));
    await pass(5);
    for (const { work } of others) expect(work).not.toHaveBeenCalled();
    response$.next('done');
    expect(await Promise.all([first, ...results])).toEqual(['done', true, true]);
  });

  it('stops waiting for a frozen tab after about a minute', async () => {
    const thaw$ = new Subject<void>();
    void navigator.locks.request('frozen', () => firstValueFrom(thaw$));
    const work = vi.fn(() => Promise.resolve());
    const result = withTabLock(navigator.locks, 'frozen', work);
    await pass(0.9);
    expect(work).not.toHaveBeenCalled();
    await pass(0.5);
    expect(work).toHaveBeenCalledOnce();
    thaw$.next();
    await result;
  });
});
