/**
 * After this time, a waiting tab asks the tab with the lock whether it is still working. Without a reply, the waiting
 * tab stops waiting, because a frozen tab never releases its lock.
 */
const TIMEOUT_MS = 60_000;
/** A tab that isn't frozen replies immediately, even in the background. */
const REPLY_TIMEOUT_MS = 5000;

const QUESTION = 'still at work?';
const ANSWER = 'still at work';

/**
 * Acquires the lock `name`, which all tabs share, and then runs `work`. `hasWaited` tells whether this tab had to wait
 * for the lock.
 */
export async function withTabLock<Result>(
  locks: LockManager,
  name: string,
  work: (hasWaited: boolean) => Promise<Result>,
): Promise<Result> {
  const turn: { hasWaited: boolean; result?: Promise<Result> } = { hasWaited: false };
  const begin = () => (turn.result ??= work(turn.hasWaited));
  const waiting = new AbortController();
  let tabs: BroadcastChannel | undefined;
  let timer: ReturnType<typeof setTimeout> | undefined;
  const wait = () => {
    clearTimeout(timer);
    timer = setTimeout(() => {
      tabs?.postMessage(QUESTION);
      timer = setTimeout(() => waiting.abort(), REPLY_TIMEOUT_MS);
    }, TIMEOUT_MS);
  };
  try {
    tabs = new BroadcastChannel(name);
    tabs.onmessage = ({ data }) => {
      if (data === QUESTION && turn.result) tabs?.postMessage(ANSWER);
      if (data === ANSWER && turn.hasWaited) wait();
    };
    await locks.request(name, { ifAvailable: true }, (lock) => lock && begin());
    if (!turn.result) {
      turn.hasWaited = true;
      wait();
      await locks.request(name, { signal: waiting.signal }, begin);
    }
  } catch {
    // If the wait has timed out, waits for a second lock. Otherwise, all tabs whose wait has timed out would run `work`
    // simultaneously.
    if (!turn.result && waiting.signal.aborted) return await withTabLock(locks, `${name} again`, work);
    // A browser that blocks site data also blocks locks. `work` then runs without a lock.
  } finally {
    clearTimeout(timer);
    tabs?.close();
  }
  return begin();
}
