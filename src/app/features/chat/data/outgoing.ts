import { injectMessageDrafts, type OutgoingMessage } from '@core/drafts/message-drafts';
import type { ChatMessage } from './chat.model';

export const injectChatDrafts = () => injectMessageDrafts('chats');

/** The server's copies of what has been sent, by the ids under which it was. They can be there before an answer, or without one. */
export function findStored(
  outgoing: readonly OutgoingMessage[],
  mine: readonly ChatMessage[],
): ReadonlyMap<string, ChatMessage> {
  const stored = new Map<string, ChatMessage>();
  let last = 0;
  for (const { id, text, after } of outgoing) {
    const copy = mine.find((message) => message.id > Math.max(after, last) && message.text === text);
    if (!copy) continue;
    stored.set(id, copy);
    last = copy.id;
  }
  return stored;
}
