/**
 * How long a phone waits before it asks the server about what it has heard. Messages reach a hall of 5,000 phones in the
 * same moment, and the server should get no more than 500 requests a second from them. docs/reading-and-writing.md says
 * which wait is for what.
 */
export const DELAYS = {
  page: 10_000,
  background: 60_000,
  fewClients: 2000,
  debounce: [1000, 13_000],
  maxWait: [15_000, 30_000],
} as const;

/** What comes together, such as a message for each channel, counts as one. */
const TOGETHER_MS = 300;
/** This phone's place among all others. */
const PLACE = Math.random();

/**
 * The time until this phone's turn, which comes once in so long. So however often something is saved, the server gets
 * equally many requests in each second.
 */
export function staggeredDelay(everyMs: number): number {
  return Math.max(TOGETHER_MS, everyMs - ((Date.now() + PLACE * everyMs) % everyMs));
}

export function randomBetween([shortest, longest]: readonly [number, number]): number {
  return shortest + Math.random() * (longest - shortest);
}
