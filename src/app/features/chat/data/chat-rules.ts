import { searchableName } from '@core/people/full-name';
import { containsText } from '@core/util/text/contains-text';
import type { ChatMessage, ChatPeer, ChatRecord } from './chat.model';

const TIME_BREAK_GAP_MS = 5 * 60_000;

/** A row in the list of chats. */
export interface ChatRow {
  id: number;
  peer: ChatPeer | undefined;
  lastMessage: ChatMessage;
  sentByMe: boolean;
  isUnread: boolean;
}

const sentAt = ({ created }: ChatMessage) => Date.parse(created);

export function otherPeer({ peers }: ChatRecord, myId: number | undefined): ChatPeer | undefined {
  return peers.find(({ id }) => id !== myId);
}

/** Whether the last message is unread depends only on `read_by`, even if the user sent the message. */
export function isUnread({ r_last_message }: ChatRecord, myId: number): boolean {
  return !!r_last_message && !r_last_message.read_by.includes(myId);
}

/**
 * Returns the later of two messages. For two copies of the same message, combines their `read_by`, because either copy
 * may be outdated.
 */
export function laterMessage(current: ChatMessage | null | undefined, received: ChatMessage): ChatMessage {
  if (!current) return received;
  if (current.id === received.id)
    return { ...received, read_by: [...new Set([...current.read_by, ...received.read_by])] };
  return (sentAt(received) - sentAt(current) || received.id - current.id) > 0 ? received : current;
}

export function hasTimeBreak(message: ChatMessage, previous: ChatMessage | undefined): boolean {
  return !previous || Math.abs(sentAt(message) - sentAt(previous)) > TIME_BREAK_GAP_MS;
}

/**
 * Returns the user's chats that have messages, newest first. Includes only chats with people whose name contains
 * `term`.
 */
export function searchedChats(chats: ChatRecord[], myId: number, term: string): ChatRow[] {
  return chats
    .flatMap((chat) => {
      const { id, peers, r_last_message: lastMessage } = chat;
      if (!lastMessage || !peers.some((peer) => peer.id === myId)) return [];
      const sentByMe = lastMessage.sender === myId;
      return { id, peer: otherPeer(chat, myId), lastMessage, sentByMe, isUnread: isUnread(chat, myId) };
    })
    .filter(({ peer }) => containsText(searchableName(peer), term))
    .sort((one, other) => sentAt(other.lastMessage) - sentAt(one.lastMessage));
}
