import type { SocialInfo } from '@core/api/models/social-info.model';
import type { BusinessCardDesign } from '@shared/business-card/business-card-design.model';
import type { CardPerson } from '@shared/business-card/card-person.model';

export interface BusinessCard {
  design: BusinessCardDesign;
  profile: CardPerson & { chat_enabled?: boolean; accepts_video_calls?: boolean };
  social: SocialInfo[];
}

/** One exchange as the user sees it: a request while "submitted", a contact afterwards. */
export interface BusinessCardRequest {
  id: number;
  /** The other person's. */
  card: BusinessCard;
  /** Written by the sender. */
  message: string;
  /** The user's own, which the other person never sees. */
  notes: string;
  state: 'submitted' | 'accepted' | 'returned';
}

export interface BusinessCardSettings {
  /** Attendees may choose backgrounds and colours. */
  custom_card_design_enabled: boolean;
  custom_app_background: string | null;
}
