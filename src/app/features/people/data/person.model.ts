import type { CustomField, CustomValue } from '@core/api/models/custom-field.model';
import type { Document } from '@core/api/models/document.model';
import type { SocialInfo } from '@core/api/models/social-info.model';
import type { PersonInline } from '@core/people/person-inline.model';
import type { BusinessCardDesign } from '@shared/business-card/business-card-design.model';

export type { PersonInline };

export interface PersonListItem {
  id: number;
  title: string;
  first_name: string;
  last_name: string;
  pronouns: string;
  job_title: string;
  company: string;
  app_picture: string | null;
  /** The ids of the person's devices. The person is online if any of these devices is online. */
  device_ids: string[];
}

/** A row of the server's `uncached-table`, from which users select people for a meeting. */
export interface BookablePersonListItem extends PersonListItem {
  meeting_booking_enabled: boolean;
  meeting_booking_allowed: boolean;
}

/** A person without documents, social links and custom values. */
export interface UnexpandedPerson extends BookablePersonListItem {
  /** HTML, written by the person. */
  about: string;
  email: string;
  phone: string;
  website: string;
  address: string;
  location: string;
  chat_enabled: boolean;
  accepts_video_calls: boolean;
  business_cards_enabled: boolean;
  can_exchange_business_cards: boolean;
}

export interface Person extends UnexpandedPerson {
  documents: Document[];
  socialinfo: SocialInfo[];
  custom_values: CustomValue<CustomField | null>[];
}

export interface PublicBusinessCard {
  design: BusinessCardDesign;
  profile: PersonInline;
  social: SocialInfo[];
}

export interface PeopleModuleSettings {
  id: number;
  show_grid_view: boolean;
}

/** Which contact features a person has enabled. A missing flag counts as off. */
export interface PersonFlags {
  id: number;
  chat_enabled?: boolean;
  accepts_video_calls?: boolean;
  meeting_booking_enabled?: boolean;
  meeting_booking_allowed?: boolean;
  business_cards_enabled?: boolean;
  can_exchange_business_cards?: boolean;
}

/**
 * A person whom the user may want to contact, from any record, such as a chat, a scanned contact or a company's
 * representatives.
 */
export interface ContactablePerson extends PersonInline, PersonFlags {
  email?: string | null;
  phone?: string | null;
  website?: string | null;
  address?: string | null;
  device_ids?: string[];
}
