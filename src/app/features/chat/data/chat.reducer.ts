import { loadFailed } from '@core/data/loading/list-state';
import type { LoadStatus } from '@core/data/loading/load-status';
import type { UnexpandedPerson } from '@features/people/data/person.model';
import { createFeature, createReducer, on } from '@ngrx/store';
import { laterMessage } from './chat-rules';
import { ChatActions, ChatApiActions, ChatDetailActions, ChatListActions, ChatPopupActions } from './chat.actions';
import type { ChatMessage, ChatPlace, ChatPopupView, ChatRecord } from './chat.model';

type ByChat<Value> = Partial<Record<number, Value>>;

interface ChatState {
  /** Whether the list of chats has loaded. */
  status: LoadStatus;
  chats: ChatRecord[];
  searchTerms: Record<ChatPlace, string>;
  /**
   * The chat that is open on the page, and the chat that is open in the popup. `peer` is absent until the chat is
   * loaded.
   */
  details: Record<ChatPlace, { chatId: number; peer?: UnexpandedPerson } | null>;
  messages: ByChat<ChatMessage[]>;
  popup: { open: boolean; view: ChatPopupView; chatId?: number };
}

const initialState: ChatState = {
  status: 'loading',
  chats: [],
  searchTerms: { page: '', popup: '' },
  details: { page: null, popup: null },
  messages: {},
  popup: { open: false, view: 'list' },
};

/**
 * Adds or updates chats. If a stored last message is newer than the loaded one, keeps the stored one, because it may
 * have arrived during the request.
 */
function withChats(state: ChatState, loadedChats: ChatRecord[]): ChatState {
  const chats = new Map(state.chats.map((chat) => [chat.id, chat]));
  for (const chat of loadedChats) {
    const storedMessage = chats.get(chat.id)?.r_last_message;
    chats.set(chat.id, {
      ...chat,
      r_last_message: chat.r_last_message ? laterMessage(storedMessage, chat.r_last_message) : storedMessage,
    });
  }
  return { ...state, chats: [...chats.values()] };
}

function withMessages(state: ChatState, chatId: number, older: ChatMessage[], newer: ChatMessage[]): ChatState {
  const ids = new Set(older.map(({ id }) => id));
  return { ...state, messages: { ...state.messages, [chatId]: [...older, ...newer.filter(({ id }) => !ids.has(id))] } };
}

function withLastMessage(state: ChatState, message: ChatMessage): ChatState {
  const chats = state.chats.map((chat) =>
    chat.id === message.chat ? { ...chat, r_last_message: laterMessage(chat.r_last_message, message) } : chat,
  );
  return { ...state, chats };
}

function withMessage(state: ChatState, message: ChatMessage): ChatState {
  return withMessages(withLastMessage(state, message), message.chat, state.messages[message.chat] ?? [], [message]);
}

function withDetail(state: ChatState, place: ChatPlace, detail: ChatState['details'][ChatPlace]): ChatState {
  return { ...state, details: { ...state.details, [place]: detail } };
}

export const chatFeature = createFeature({
  name: 'chat',
  reducer: createReducer(
    initialState,
    on(ChatActions.fetchChats, (state): ChatState =>
      state.status === 'failed' ? { ...state, status: 'loading' } : state,
    ),
    on(ChatApiActions.getChatsSuccess, (state, { chats }) => withChats({ ...state, status: 'loaded' }, chats)),
    on(ChatApiActions.getChatsFailure, loadFailed),
    on(ChatApiActions.createChatSuccess, (state, { chat }) => withChats(state, [chat])),
    on(ChatListActions.submitSearch, (state, { place, searchTerm }) => ({
      ...state,
      searchTerms: { ...state.searchTerms, [place]: searchTerm },
    })),

    on(ChatDetailActions.enter, (state, { place, chatId }) => {
      const isOpen = Object.values(state.details).some((detail) => detail?.chatId === chatId);
      // Clears the chat's messages, which are about to be reloaded, unless the chat is already open on the page or in
      // the popup. Messages that arrive during the reload are merged with the response.
      return withDetail(isOpen ? state : withMessages(state, chatId, [], []), place, { chatId });
    }),
    on(ChatDetailActions.leave, (state, { place }) => withDetail(state, place, null)),
    on(ChatApiActions.getChatDetailSuccess, (state, { place, chatId, chat, messages, peer }) => {
      const last = messages.at(-1);
      // Keeps messages that arrived during the request, but removes older messages that the response lacks, because
      // these have been deleted.
      const later = (state.messages[chatId] ?? []).filter(
        (storedMessage) => !last || laterMessage(last, storedMessage) === storedMessage,
      );
      const merged = withMessages(withChats(state, [chat]), chatId, messages, later);
      return withDetail(merged, place, { chatId, peer });
    }),

    on(ChatActions.realtimeNewMessage, ChatActions.realtimeNewChat, (state, { message }) =>
      withMessage(state, message),
    ),
    on(ChatApiActions.getInlineRealtimeChatSuccess, (state, { chat }) =>
      (state.messages[chat.id] ?? []).reduce(withLastMessage, withChats(state, [chat])),
    ),
    on(ChatApiActions.markReadSuccess, (state, { message }) => withLastMessage(state, message)),

    on(ChatApiActions.sendMessageSuccess, (state, { message }) => withMessage(state, message)),

    on(ChatPopupActions.enterDetail, (state, { chatId }): ChatState => ({
      ...state,
      popup: { ...state.popup, view: 'detail', chatId },
    })),
    on(ChatPopupActions.enterList, (state): ChatState => ({
      ...state,
      popup: { open: state.popup.open, view: 'list' },
    })),
    on(ChatPopupActions.open, (state) => ({ ...state, popup: { ...state.popup, open: true } })),
    on(ChatPopupActions.close, (state) => ({ ...state, popup: { ...state.popup, open: false } })),

    on(ChatActions.clearChat, () => initialState),
  ),
});
