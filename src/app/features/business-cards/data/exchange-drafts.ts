import { injectDrafts } from '@core/data/drafts/drafts';

/** Drafts of the messages that the user sends with their card. The key is the recipient's id. */
export const injectExchangeDrafts = () => injectDrafts<string>('exchange messages');
