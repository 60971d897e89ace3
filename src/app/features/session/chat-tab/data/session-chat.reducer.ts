import { isPermanentError } from '@core/api/http/http-status';
import { createFeature, createReducer, on } from '@ngrx/store';
import { AgendaSessionActions } from '../../data/agenda-session.actions';
import { mergeMessages } from './chat-rules';
import { AgendaSessionChatTabActions as Chat, AgendaSessionChatTabApiActions as ChatApi } from './session-chat.actions';
import type { SessionChatMessage, UnannouncedMessage } from './session-chat.model';

interface SessionChatState {
  connection: 'connecting' | 'connected' | 'failed';
  isModerator: boolean;
  /** Oldest first, without duplicates and deleted messages. */
  messages: SessionChatMessage[];
  /** The uuids of deleted messages. A page that was requested before the deletion may still contain them. */
  deletedMessages: string[];
  unannounced: UnannouncedMessage[];
  /** The URL of the history's next page, with older messages. */
  next: string | null;
  /** The URL of the history's previous page, with newer messages. `null` when the newest messages are loaded. */
  previous: string | null;
  loadingNext: boolean;
  loadingPrevious: boolean;
  firstPageFailed: boolean;
}

const NO_HISTORY = {
  messages: [],
  deletedMessages: [],
  next: null,
  previous: null,
  loadingNext: false,
  loadingPrevious: false,
  firstPageFailed: false,
};

const initialState: SessionChatState = {
  connection: 'connecting',
  isModerator: false,
  unannounced: [],
  ...NO_HISTORY,
};

/** The user's messages that the server hasn't stored yet. The stored ones are in the history. */
const inFlight = (state: SessionChatState) => state.unannounced.filter(({ stored }) => !stored);

const unannouncedExcept = ({ unannounced }: SessionChatState, uuids: readonly string[]) =>
  unannounced.filter(({ message }) => !uuids.includes(message.uuid));

function withoutDeleted(messages: SessionChatMessage[], deleted: readonly unknown[]): SessionChatMessage[] {
  return messages.filter(({ id, uuid }) => !deleted.includes(uuid) && !deleted.includes(id));
}

/** Adds messages that are sorted like the history's pages: newest first. */
function withMessages(state: SessionChatState, newestFirst: SessionChatMessage[]): SessionChatState {
  const uuids = newestFirst.map(({ uuid }) => uuid);
  return {
    ...state,
    unannounced: unannouncedExcept(state, uuids),
    messages: mergeMessages(state.messages, withoutDeleted(newestFirst, state.deletedMessages).reverse()),
  };
}

export const sessionChatTabFeature = createFeature({
  name: 'sessionChatTab',
  reducer: createReducer(
    initialState,
    on(AgendaSessionActions.leavePage, (state) => ({ ...initialState, unannounced: inFlight(state) })),
    on(ChatApi.fetchChatLoginSuccess, (state, { login }) => ({ ...state, isModerator: login.is_moderator })),
    on(Chat.connectToChannelSuccess, (state): SessionChatState => ({ ...state, connection: 'connected' })),
    on(Chat.connectToChannelFailure, (state): SessionChatState => ({ ...state, connection: 'failed' })),
    // After a network error, the request is retried automatically, so the chat is still connecting.
    on(ChatApi.fetchChatLoginFailure, (state, { error }): SessionChatState =>
      isPermanentError(error) ? { ...state, connection: 'failed' } : state,
    ),

    on(Chat.jumpToLatest, (state) => ({ ...state, ...NO_HISTORY, unannounced: inFlight(state) })),
    on(Chat.fetchInitialMessages, (state) => ({ ...state, firstPageFailed: false })),
    on(ChatApi.fetchInitialMessagesFailure, (state) => ({ ...state, firstPageFailed: true })),
    on(ChatApi.fetchInitialMessagesSuccess, (state, { paginatedResponse: { results, next, previous } }) =>
      // Keeps the messages from the channel only if this is the newest page. After an older page, there would be a gap.
      withMessages({ ...state, next, previous, messages: previous ? [] : state.messages }, results),
    ),
    on(ChatApi.fetchMissedMessagesSuccess, (state, { paginatedResponse: { results } }) => withMessages(state, results)),

    on(Chat.loadNext, (state) => ({ ...state, loadingNext: !!state.next })),
    on(ChatApi.fetchNextMessagesFailure, (state) => ({ ...state, loadingNext: false })),
    on(ChatApi.fetchNextMessagesSuccess, (state, { paginatedResponse: { results, next } }) =>
      withMessages({ ...state, next, loadingNext: false }, results),
    ),
    on(Chat.loadPrevious, (state) => ({ ...state, loadingPrevious: !!state.previous })),
    on(ChatApi.fetchPreviousMessagesFailure, (state) => ({ ...state, loadingPrevious: false })),
    on(ChatApi.fetchPreviousMessagesSuccess, (state, { paginatedResponse: { results, previous } }) =>
      withMessages({ ...state, previous, loadingPrevious: false }, results),
    ),

    on(Chat.sendMessage, (state, { session, message }) => ({
      ...state,
      unannounced: [...state.unannounced, { sessionId: session.id, message, stored: false }],
    })),
    on(ChatApi.archiveMessageSuccess, (state, { uuid }) => ({
      ...state,
      unannounced: state.unannounced.map((sent) => (sent.message.uuid === uuid ? { ...sent, stored: true } : sent)),
    })),
    on(ChatApi.archiveMessageFailure, (state, { uuid }) => ({
      ...state,
      unannounced: unannouncedExcept(state, [uuid]),
    })),
    on(Chat.newMessage, (state, { message }) => withMessages(state, [message])),
    on(Chat.newMessageDelete, (state, { messageUuid }) => ({
      ...state,
      messages: withoutDeleted(state.messages, [messageUuid]),
      deletedMessages: [...state.deletedMessages, messageUuid],
      unannounced: unannouncedExcept(state, [messageUuid]),
    })),
  ),
});
