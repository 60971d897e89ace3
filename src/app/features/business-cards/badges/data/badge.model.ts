import type { BusinessCard } from '../../data/business-card.model';

/** The organiser's design for all attendees' badges. */
export interface BadgeDesign {
  /** The header's background image. If there is none, the header has the `background_colour`. */
  logo_image: string | null;
  background_colour: string | null;
  event_logo_enabled: boolean;
  profile_image_enabled: boolean;
  job_title_enabled: boolean;
  company_enabled: boolean;
  custom_label_enabled: boolean;
  bottom_text: string;
  bottom_colour: string;
  bottom_text_colour: string;
}

/** A person whose badge the user has scanned. */
export type BadgeContact = BusinessCard['profile'];
