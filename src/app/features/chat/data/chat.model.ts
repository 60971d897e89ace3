import type { PersonInline } from '@core/people/person-inline.model';

export interface ChatMessage {
  id: number;
  chat: number;
  /** The sender's person id. `read_by` contains person ids, too. */
  sender: number;
  /** Plain text. */
  text: string;
  created: string;
  read_by: number[];
  /** Set on realtime messages that don't belong to a one-to-one chat. */
  inline_chat?: boolean;
}

export interface ChatPeer extends PersonInline {
  device_ids?: string[];
}

export interface ChatRecord {
  id: number;
  /** Includes the user. If the other person has been deleted, contains only the user. */
  peers: ChatPeer[];
  r_last_message?: ChatMessage | null;
}

/** The page and the popup can be open simultaneously, each with its own chat or list. */
export type ChatPlace = 'page' | 'popup';

export type ChatPopupView = 'list' | 'detail';
