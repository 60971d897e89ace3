import { injectMessageDrafts } from '@core/data/drafts/message-drafts';

/** The drafts of messages, keyed by the chat's id. */
export const injectChatDrafts = () => injectMessageDrafts('chats');
