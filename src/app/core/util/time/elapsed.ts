/**
 * Returns the milliseconds since a time. A time in the future counts as past, because the device's clock may have been
 * set back.
 */
export const elapsedMs = (since: number): number => Math.abs(Date.now() - since);
