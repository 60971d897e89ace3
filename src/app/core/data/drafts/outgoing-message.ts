/** A message that was sent, but isn't known to be stored. */
export interface OutgoingMessage {
  id: string;
  text: string;
  /** The id of the newest stored message when this one was sent. */
  after: number;
}

/** Ignores surrounding spaces, because the server trims text, and phones add a space after the last word. */
export const isSameText = (one: string, other: string) => one.trim() === other.trim();

/**
 * Maps the ids of outgoing messages to their stored copies. A message may have been stored even if its response hasn't
 * arrived yet, or was lost.
 */
export function matchStoredMessages<Stored extends { id: number; text: string }>(
  outgoing: readonly OutgoingMessage[],
  mine: readonly Stored[],
  toStored = (text: string) => text,
): ReadonlyMap<string, Stored> {
  const copies = new Map<string, Stored>();
  let lastCopyId = 0;
  for (const { id, text, after } of outgoing) {
    const copy = mine
      .filter((stored) => stored.id > Math.max(after, lastCopyId) && isSameText(stored.text, toStored(text)))
      .sort((one, other) => one.id - other.id)[0];
    if (!copy) continue;
    copies.set(id, copy);
    lastCopyId = copy.id;
  }
  return copies;
}
