import { AuthenticationSelectors } from '@core/authentication/authentication.selectors';
import { createSelector } from '@ngrx/store';
import { hasTimeBreak, isUnread, searchedChats } from './chat-rules';
import type { ChatPlace } from './chat.model';
import { chatFeature } from './chat.reducer';

const { selectAuthenticatedPerson } = AuthenticationSelectors;
const { selectChats, selectDetails, selectMessages, selectSearchTerms, selectStatus } = chatFeature;

export const ChatSelectors = {
  selectBadgeNumber: createSelector(selectChats, selectDetails, selectAuthenticatedPerson, (chats, details, me) => {
    // Messages in an open chat count as read, unless the app is hidden.
    const readIds = document.hidden ? [] : Object.values(details).map((detail) => detail?.chatId);
    return me ? chats.filter((chat) => isUnread(chat, me.id) && !readIds.includes(chat.id)).length : 0;
  }),

  selectListView: (place: ChatPlace) =>
    createSelector(
      selectStatus,
      selectChats,
      selectSearchTerms,
      selectAuthenticatedPerson,
      (status, chats, terms, me) => ({
        status,
        rows: me ? searchedChats(chats, me.id, terms[place]) : [],
      }),
    ),

  selectDetailView: (place: ChatPlace) => {
    const selectDetail = createSelector(selectDetails, (details) => details[place]);
    const selectHistory = createSelector(selectDetail, selectMessages, (detail, all) => detail && all[detail.chatId]);
    const selectLines = createSelector(selectDetail, selectHistory, selectAuthenticatedPerson, (detail, history, me) =>
      (history ?? []).map((message, index, messages) => {
        const sentByPeer = message.sender !== me?.id;
        const author = sentByPeer ? detail?.peer : me;
        return { message, sentByPeer, author, hasTimeBreak: hasTimeBreak(message, messages[index - 1]) };
      }),
    );
    return createSelector(selectDetail, selectLines, (detail, lines) => ({ peer: detail?.peer, lines }));
  },
};
