import type { PersonInline } from '@core/people/person-inline.model';

export interface SessionChatLogin {
  token: string;
  channel: string;
  is_moderator: boolean;
}

/** The fields of a message that the sender's device sets. */
export interface OutgoingChatMessage {
  uuid: string;
  /** HTML from the sender's device. It must be sanitised before it is shown. */
  message: string;
  /** According to the sender's clock, in UTC. */
  time: string;
  /** Whether the sender is one of the session's speakers. */
  highlighted: boolean;
}

export interface SessionChatMessage extends OutgoingChatMessage {
  /** The history and the channel give the same message different ids. */
  id: string | number;
  /** `null` if the author has been deleted. */
  author: PersonInline | null;
}

/** A message that the user has sent, until the server publishes it on the channel. */
export interface UnannouncedMessage {
  sessionId: number;
  message: SessionChatMessage;
  /** Whether the server has stored the message. */
  stored: boolean;
}

export const AgendaChatMessageNameEnum = { NewMessage: 'NewMessage', DeleteMessage: 'DeleteMessage' } as const;

export const CHAT_MESSAGE_LIMIT = 500;
