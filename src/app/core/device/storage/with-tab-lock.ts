/** After this time, the tab with the lock may be frozen, and would never release the lock. */
const TIMEOUT_MS = 60_000;
/** A tab that isn't frozen replies immediately, even in the background. */
const REPLY_TIMEOUT_MS = 5000;

const QUESTION = 'still at work?';
const ANSWER = 'still at work';

/** Runs `work` while no other tab holds the lock `name`. `hasWaited` tells whether another tab held it before. */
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
    // The tabs whose wait timed out use another lock among themselves.
    if (!turn.result && waiting.signal.aborted) return await withTabLock(locks, `${name} again`, work);
    // Otherwise, the browser blocks site data and therefore locks, so the work runs without a lock.
  } finally {
    clearTimeout(timer);
    tabs?.close();
  }
  return begin();
}
