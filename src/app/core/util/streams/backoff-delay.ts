export const DEFAULT_FIRST_DELAY_MS = 1000;
const LONGEST_PAUSE_MS = 60_000;

/** Grows with each try in vain. The random part keeps a hall of phones from asking all at once. */
export function backoffDelay(tries: number, firstMs = DEFAULT_FIRST_DELAY_MS, longestMs = LONGEST_PAUSE_MS): number {
  return Math.min(firstMs * 2 ** (tries - 1), longestMs / 1.5) * (1 + Math.random() / 2);
}
