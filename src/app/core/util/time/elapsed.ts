/** How long ago that was. If the device's clock has been put back since, nobody knows, and it counts as long ago. */
export const elapsedMs = (since: number): number => Math.abs(Date.now() - since);
