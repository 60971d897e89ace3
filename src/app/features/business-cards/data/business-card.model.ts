import type { SocialInfo } from '@core/api/models/social-info.model';
import type { BusinessCardDesign } from '@shared/business-card/business-card-design.model';
import type { CardPerson } from '@shared/business-card/card-person.model';

export interface BusinessCard {
  design: BusinessCardDesign;
  profile: CardPerson & { chat_enabled?: boolean; accepts_video_calls?: boolean };
  social: SocialInfo[];
}

/**
 * An exchange of cards with another person. The user sees a "submitted" exchange as a request, and any other exchange
 * as a contact.
 */
export interface BusinessCardRequest {
  id: number;
  /** The other person's card. */
  card: BusinessCard;
  /** The text that the sender added to the request. */
  message: string;
  /** The user's private notes, which the other person never sees. */
  notes: string;
  state: 'submitted' | 'accepted' | 'returned';
}

export interface BusinessCardSettings {
  /** Whether attendees may choose the background and the colours of their cards. */
  custom_card_design_enabled: boolean;
  custom_app_background: string | null;
}
