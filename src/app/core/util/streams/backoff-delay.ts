export const DEFAULT_FIRST_DELAY_MS = 1000;
const MAX_DELAY_MS = 60_000;

/** Returns the delay for exponential backoff, with a random part, so that not all clients retry simultaneously. */
export function backoffDelay(attempts: number, firstMs = DEFAULT_FIRST_DELAY_MS, maxMs = MAX_DELAY_MS): number {
  return Math.min(firstMs * 2 ** (attempts - 1), maxMs / 1.5) * (1 + Math.random() / 2);
}
