import type { ChatMessage, OutgoingMessage } from './chat.model';

/** The server's copy of what has been sent. It can be there before the answer, or without one. */
export function findStored({ text, after }: OutgoingMessage, mine: readonly ChatMessage[]): ChatMessage | undefined {
  return mine.find((message) => message.id > after && message.text === text);
}

/** What is to go back into the text area: all that stands before and behind the texts on their way. */
export function returnedTexts(unsent: string[] = [], [next, ...others]: readonly OutgoingMessage[] = []) {
  const start = next ? unsent.indexOf(next.text) : unsent.length;
  return { refused: unsent.slice(0, start), typed: unsent.slice(start + 1 + others.length) };
}
