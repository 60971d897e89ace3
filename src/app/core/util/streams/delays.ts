/**
 * How long a client waits before it sends a request after a realtime message. Up to 5,000 clients get a message
 * simultaneously, and together they should send at most 500 requests a second. docs/data-reference.md says which
 * delay is for what.
 */
export const DELAYS = {
  page: 10_000,
  background: 60_000,
  fewClients: 2000,
  debounce: [1000, 13_000],
  maxWait: [15_000, 30_000],
} as const;

/** Messages that arrive within this time, such as one on each channel, cause only one request. */
const BURST_MS = 300;
/**
 * The position of this client's time slot in each period of `staggeredDelay`, from 0 to 1. It is random, to spread the
 * requests of all clients over the period.
 */
const CLIENT_OFFSET = Math.random();

/**
 * Returns the delay until this client's next time slot. Each client has one slot in every period of `everyMs`, so the
 * server gets the same number of requests each second, however often the data changes.
 */
export function staggeredDelay(everyMs: number): number {
  return Math.max(BURST_MS, everyMs - ((Date.now() + CLIENT_OFFSET * everyMs) % everyMs));
}

export function randomBetween([shortest, longest]: readonly [number, number]): number {
  return shortest + Math.random() * (longest - shortest);
}
