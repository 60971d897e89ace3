import { injectMessageDrafts } from '@core/data/drafts/message-drafts';

/** One draft for each session. A message is sent with its draft's id as its uuid. */
export const injectSessionChatDrafts = () => injectMessageDrafts('session chats');
