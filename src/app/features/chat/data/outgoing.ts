import type { ChatMessage, OutgoingMessage } from './chat.model';

/** The server's copy of what has been sent. It can be there before the answer, or without one. */
export function findStored({ text, after }: OutgoingMessage, mine: readonly ChatMessage[]): ChatMessage | undefined {
  return mine.find((message) => message.id > after && message.text === text);
}

/** What is to go back into the text area: all unsent texts but those on their way. */
export function returnedTexts(unsent: string[] = [], sending: readonly OutgoingMessage[] = []): string[] {
  return sending.reduce((left, { text }) => left.toSpliced(left.indexOf(text), 1), unsent);
}
