import { injectDrafts } from '@core/drafts/drafts';

/** The messages that go along with the user's card, by whom they are for. */
export const injectExchangeDrafts = () => injectDrafts<string>('exchange messages');
