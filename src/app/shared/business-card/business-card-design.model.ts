/** The look of a user's business card, and what it shows. */
export interface BusinessCardDesign {
  /** The name of a built-in background, or an image URL. */
  background: string | null;
  /** An image URL; wins over `background`. */
  custom_background: string | null;
  /** Wins over both images. */
  custom_card_color: string | null;
  /** White when empty. */
  custom_text_color: string | null;
  company_logo: string | null;
  /** Names of person fields. Like the social networks, they may be missing. */
  profile_fields?: string[] | null;
  /** Names of social networks. */
  social_fields?: string[] | null;
}
