const announced = new WeakSet<object>();

export function markAnnounced(error: object): void {
  announced.add(error);
}

/** Whether the HTTP layer has already told the user about this error, by a dialog or a toast. */
export function wasAnnounced(error: unknown): boolean {
  return typeof error === 'object' && error !== null && announced.has(error);
}
