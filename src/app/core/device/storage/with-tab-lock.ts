/** After this long, the device may have frozen the tab that works, which then never passes the turn on. */
const TIMEOUT_MS = 60_000;
/** A tab that still works says so at once, also in the background. */
const ANSWER_MS = 5000;

const QUESTION = 'still at work?';
const ANSWER = 'still at work';

/** Runs the work while no other tab runs work of this name, and tells it whether one has. */
export async function withTabLock<Result>(
  locks: LockManager,
  name: string,
  work: (hasWaited: boolean) => Promise<Result>,
): Promise<Result> {
  const turn: { hasWaited: boolean; result?: Promise<Result> } = { hasWaited: false };
  const begin = () => (turn.result ??= work(turn.hasWaited));
  const patience = new AbortController();
  let tabs: BroadcastChannel | undefined;
  let limit: ReturnType<typeof setTimeout> | undefined;
  const wait = () => {
    clearTimeout(limit);
    limit = setTimeout(() => {
      tabs?.postMessage(QUESTION);
      limit = setTimeout(() => patience.abort(), ANSWER_MS);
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
      await locks.request(name, { signal: patience.signal }, begin);
    }
  } catch {
    // Those who have waited in vain take turns among themselves.
    if (!turn.result && patience.signal.aborted) return await withTabLock(locks, `${name} again`, work);
    // Otherwise the browser blocks site data, and locks with it. So the work begins without one.
  } finally {
    clearTimeout(limit);
    tabs?.close();
  }
  return begin();
}
