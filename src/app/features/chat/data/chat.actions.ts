import type { OutgoingMessage } from '@core/data/drafts/outgoing-message';
import type { UnexpandedPerson } from '@features/people/data/person.model';
import { createActionGroup, emptyProps, props } from '@ngrx/store';
import type { ChatMessage, ChatPlace, ChatRecord } from './chat.model';

export const ChatActions = createActionGroup({
  source: 'Chat',
  events: {
    'Fetch Chats': emptyProps(),
    'Realtime New Message': props<{ message: ChatMessage }>(),
    /** A message in a chat that isn't in the store yet. */
    'Realtime New Chat': props<{ message: ChatMessage }>(),
    'Clear Chat': emptyProps(),
  },
});

export const ChatDetailActions = createActionGroup({
  source: 'Chat Detail',
  events: {
    Enter: props<{ place: ChatPlace; chatId: number }>(),
    Leave: props<{ place: ChatPlace }>(),
    'Mark Latest Read': props<{ chatId: number }>(),
    'Send Message': props<{ chatId: number; message: OutgoingMessage }>(),
  },
});

export const ChatListActions = createActionGroup({
  source: 'Chat List',
  events: {
    'Go To Chat': props<{ chatId: number }>(),
    'Enter List Page': emptyProps(),
    'Submit Search': props<{ place: ChatPlace; searchTerm: string }>(),
  },
});

export const ChatPopupActions = createActionGroup({
  source: 'Chat Popup',
  events: {
    Open: emptyProps(),
    Close: emptyProps(),
    'Enter List': emptyProps(),
    'Enter Detail': props<{ chatId: number }>(),
  },
});

export const ChatApiActions = createActionGroup({
  source: 'Chat Api',
  events: {
    'Get Chats Success': props<{ chats: ChatRecord[] }>(),
    'Get Chats Failure': props<{ error: unknown }>(),
    'Get Chat Detail Success': props<{
      place: ChatPlace;
      chatId: number;
      chat: ChatRecord;
      messages: ChatMessage[];
      peer: UnexpandedPerson;
    }>(),
    'Get Chat Detail Failure': props<{ error: unknown }>(),
    'Send Message Success': props<{ message: ChatMessage }>(),
    'Send Message Failure': props<{ error: unknown }>(),
    /** `message` was the chat's latest message when the request was sent. */
    'Mark Read Success': props<{ message: ChatMessage }>(),
    'Mark Read Failure': props<{ error: unknown }>(),
    'Get Inline Realtime Chat Success': props<{ chat: ChatRecord; message: ChatMessage }>(),
    'Get Inline Realtime Chat Failure': props<{ error: unknown }>(),
    'Create Chat Success': props<{ chat: ChatRecord }>(),
    'Create Chat Failure': props<{ error: unknown }>(),
  },
});
