import { injectDrafts } from '@core/data/drafts/drafts';
import type { BusinessCardRequest } from '../../data/business-card.model';

export type ContactNotes = Pick<BusinessCardRequest, 'notes'>;

export const notesContentOf = ({ notes }: ContactNotes): ContactNotes => ({ notes });

/** Drafts of the user's notes on contacts. The key is the exchange's id. */
export const injectContactDrafts = () => injectDrafts<ContactNotes>('notes on contacts');
