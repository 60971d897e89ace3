import { injectMessageDrafts } from '@core/data/drafts/message-drafts';

/** One draft per session. The id that `startSending` gives a message is also its `uuid` on the server. */
export const injectSessionChatDrafts = () => injectMessageDrafts('session chats');
