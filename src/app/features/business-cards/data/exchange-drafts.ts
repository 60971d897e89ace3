import { injectDrafts } from '@core/data/drafts/drafts';

/** Drafts of the messages that accompany the user's card, by the recipient's id. */
export const injectExchangeDrafts = () => injectDrafts<string>('exchange messages');
