const shownErrors = new WeakSet<object>();

export function markErrorShown(error: object): void {
  shownErrors.add(error);
}

/** Whether the HTTP layer has already shown this error in a dialog or a toast. */
export function wasErrorShown(error: unknown): boolean {
  return typeof error === 'object' && error !== null && shownErrors.has(error);
}
