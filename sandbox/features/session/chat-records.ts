import type { SessionChatMessage } from '@features/session/chat-tab/data/session-chat.model';
import { eventState, type SandboxEvent } from '../../platform/event';
import { inlinePerson, personById } from '../../platform/people';

type Line = [personId: number, minutesAgo: number, message: string, highlighted?: boolean];

const CONVERSATIONS: Record<number, Line[]> = {
  203: [
    [41, 14, 'Good morning from Lisbon! Sound and picture are perfect here.'],
    [52, 13, 'Hello from a very wet Glasgow 👋'],
    [2, 11, 'That before-and-after of the ring road is remarkable.'],
    [2, 10.6, 'How long did it take, from the first trial to the final layout?'],
    [11, 9, 'Four years in all. The trial itself took one weekend, forty planters and a lot of paint.', true],
    [63, 7, '👏👏'],
    [3, 5, 'Did the shops on the closed streets lose trade in the first year?'],
    [11, 3, 'Footfall rose by a fifth. The figures are in the slides, under Documents.', true],
    [47, 1, 'Taking this straight back to our transport committee.'],
  ],
  204: [
    [58, 12, 'Table four has room for two more.'],
    [44, 6, 'Does a pharmacy count as health care or as a shop on the map?'],
  ],
};

export function newSessionChatMessage(event: SandboxEvent, [personId, minutesAgo, message, highlighted = false]: Line) {
  const id = event.nextId();
  const author = inlinePerson(personById(event, personId));
  return { id, uuid: crypto.randomUUID(), time: event.inMinutes(-minutesAgo), message, highlighted, author };
}

export const sessionChatSettingsOf = eventState(() => ({ pageSize: 30, moderatorIds: [3] }));

const messagesBySession = eventState(() => new Map<number, SessionChatMessage[]>());

/** Returns a session's messages, newest first. */
export function sessionChatOf(event: SandboxEvent, sessionId: number): SessionChatMessage[] {
  const seed = () => (CONVERSATIONS[sessionId] ?? []).map((line) => newSessionChatMessage(event, line)).reverse();
  const messages = messagesBySession(event).get(sessionId) ?? seed();
  messagesBySession(event).set(sessionId, messages);
  return messages;
}

export function sessionChatChannel(event: SandboxEvent, sessionId: number): string {
  return `${event.name}-session-${sessionId}`;
}

/** Stores a message, and publishes it without its id. */
export function postSessionChatMessage(event: SandboxEvent, sessionId: number, message: SessionChatMessage): void {
  sessionChatOf(event, sessionId).unshift(message);
  const data = JSON.stringify({ ...message, id: undefined });
  event.platform.realtime.publish(sessionChatChannel(event, sessionId), 'NewMessage', data);
}
