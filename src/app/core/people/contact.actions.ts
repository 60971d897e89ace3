import { createAction, props } from '@ngrx/store';

/**
 * Opens the chat with a person, or begins one. The chat feature answers it, but takes nobody there who has left the
 * page by then.
 */
export const openChat = createAction('[Chat] Open Chat', ({ personId }: { personId: number }) => ({
  personId,
  page: location.href,
}));

/** Sends the user's business card to a person, who may answer with theirs. */
export const exchangeBusinessCard = createAction(
  '[Business Cards] Exchange Business Card',
  props<{ personId: number; message: string; isCompany?: boolean }>(),
);

/** Offers to exchange business cards with a person. The business card feature answers it. */
export const openExchangeModal = createAction(
  '[Business Cards] Open Exchange Modal',
  props<{ personId: number; isCompany?: boolean }>(),
);
