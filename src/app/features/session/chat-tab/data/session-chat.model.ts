import type { PersonInline } from '@core/people/person-inline.model';

export interface SessionChatLogin {
  token: string;
  channel: string;
  is_moderator: boolean;
}

/** The part of a message that its sender's device makes. */
export interface OutgoingChatMessage {
  uuid: string;
  /** HTML as the sender's device made it. It must be cleaned before it is shown. */
  message: string;
  /** By the sender's clock, in UTC. */
  time: string;
  /** The sender is one of the session's speakers. */
  highlighted: boolean;
}

export interface SessionChatMessage extends OutgoingChatMessage {
  /** The history and the channel give the same message different ids. */
  id: string | number;
  /** Nobody, once they have been deleted. */
  author: PersonInline | null;
}

/** A message of the user's own, until the server has announced it to everyone. */
export interface UnannouncedMessage {
  sessionId: number;
  message: SessionChatMessage;
  /** The server has it. */
  stored: boolean;
}

export const AgendaChatMessageNameEnum = { NewMessage: 'NewMessage', DeleteMessage: 'DeleteMessage' } as const;

export const CHAT_MESSAGE_LIMIT = 500;
