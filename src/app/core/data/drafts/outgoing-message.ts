/** A text that was sent and that the server has yet to take. */
export interface OutgoingMessage {
  id: string;
  text: string;
  /** The newest message that the server had before it. */
  after: number;
}

/** The server trims texts, and phones leave a space after the last word. */
export const isSameText = (one: string, other: string) => one.trim() === other.trim();

/** The server's copies of what has been sent, by its ids here. They can be there before an answer, or without one. */
export function matchStoredMessages<Stored extends { id: number; text: string }>(
  outgoing: readonly OutgoingMessage[],
  mine: readonly Stored[],
  toStored = (text: string) => text,
): ReadonlyMap<string, Stored> {
  const copies = new Map<string, Stored>();
  let last = 0;
  for (const { id, text, after } of outgoing) {
    const copy = mine
      .filter((stored) => stored.id > Math.max(after, last) && isSameText(stored.text, toStored(text)))
      .sort((one, other) => one.id - other.id)[0];
    if (!copy) continue;
    copies.set(id, copy);
    last = copy.id;
  }
  return copies;
}
