import { injectDrafts } from '@core/data/drafts/drafts';
import type { BusinessCardRequest } from '../../data/business-card.model';

export type ContactNotes = Pick<BusinessCardRequest, 'notes'>;

export const notesOf = ({ notes }: ContactNotes): ContactNotes => ({ notes });

/** The user's notes on people whose cards they hold, by the exchange's id. */
export const injectContactDrafts = () => injectDrafts<ContactNotes>('notes on contacts');
