import type { PersonInline } from '@core/people/person-inline.model';

export interface SessionChatLogin {
  token: string;
  channel: string;
  is_moderator: boolean;
}

/** What the sender's device makes. */
export interface OutgoingChatMessage {
  uuid: string;
  /** HTML, exactly as it was typed: clean it before it is shown. */
  message: string;
  /** By the sender's clock, in UTC. */
  time: string;
  /** The sender is one of the session's speakers. */
  highlighted: boolean;
}

export interface SessionChatMessage extends OutgoingChatMessage {
  /** The history and the channel each give their own. */
  id: string | number;
  author: PersonInline;
}

/** The user's own, until everyone has it. */
export interface UnannouncedMessage {
  sessionId: number;
  message: SessionChatMessage;
  /** The server has it. */
  stored: boolean;
}

export const AgendaChatMessageNameEnum = { NewMessage: 'NewMessage', DeleteMessage: 'DeleteMessage' } as const;

export const CHAT_MESSAGE_LIMIT = 500;
