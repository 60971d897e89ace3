import { injectDrafts } from '@core/data/drafts/drafts';

/** The messages being written to go with the user's card, by the id of the person who gets it. */
export const injectExchangeDrafts = () => injectDrafts<string>('exchange messages');
