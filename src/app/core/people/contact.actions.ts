import { createAction, props } from '@ngrx/store';

/**
 * Opens or starts the chat with a person. The chat feature handles this action, but doesn't navigate if the user has
 * left the page in the meantime.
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

/**
 * Opens the dialog in which the user can send their business card to a person. The business card feature handles this
 * action.
 */
export const openCardExchangeModal = createAction(
  '[Business Cards] Open Exchange Modal',
  props<{ personId: number; isCompany?: boolean }>(),
);
