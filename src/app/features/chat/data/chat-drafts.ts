import { injectMessageDrafts } from '@core/drafts/message-drafts';

/** By chat. */
export const injectChatDrafts = () => injectMessageDrafts('chats');
