/** By then most servers have given up on an answer. Or else the device has frozen the tab, which never passes the turn on. */
const LONGEST_WAIT_MS = 60_000;

/** Runs the work while no other tab runs work of this name, and tells it whether one has. */
export async function inTurn<Result>(
  locks: LockManager,
  name: string,
  work: (hasWaited: boolean) => Promise<Result>,
): Promise<Result> {
  const turn: { hasWaited: boolean; result?: Promise<Result> } = { hasWaited: false };
  const begin = () => (turn.result ??= work(turn.hasWaited));
  const patience = new AbortController();
  const limit = setTimeout(() => patience.abort(), LONGEST_WAIT_MS);
  try {
    await locks.request(name, { ifAvailable: true }, (lock) => lock && begin());
    if (!turn.result) {
      turn.hasWaited = true;
      await locks.request(name, { signal: patience.signal }, begin);
    }
  } catch {
    // Those who have waited in vain take turns among themselves.
    if (!turn.result && patience.signal.aborted) return await inTurn(locks, `${name} again`, work);
    // Otherwise the browser blocks site data, and locks with it. So the work begins without one.
  } finally {
    clearTimeout(limit);
  }
  return begin();
}
