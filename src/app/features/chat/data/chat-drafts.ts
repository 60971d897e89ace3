import { injectMessageDrafts } from '@core/drafts/message-drafts';

/** The messages being written, by the chat's id. */
export const injectChatDrafts = () => injectMessageDrafts('chats');
