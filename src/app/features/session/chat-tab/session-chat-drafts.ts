import { injectMessageDrafts } from '@core/drafts/message-drafts';

/** By session. A message goes under the id of its draft. */
export const injectSessionChatDrafts = () => injectMessageDrafts('session chats');
