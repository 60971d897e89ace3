import { injectMessageDrafts } from '@core/data/drafts/message-drafts';

/** The messages being written, by the chat's id. */
export const injectChatDrafts = () => injectMessageDrafts('chats');
