/** The look of a user's business card, and the fields that it shows. */
export interface BusinessCardDesign {
  /** The name of a built-in background, or an image URL. */
  background: string | null;
  /** An image URL. Overrides `background`. */
  custom_background: string | null;
  /** Overrides both images. */
  custom_card_color: string | null;
  /** White if empty. */
  custom_text_color: string | null;
  company_logo: string | null;
  /** Names of `CardPerson` fields. */
  profile_fields?: string[] | null;
  /** Names of social networks. */
  social_fields?: string[] | null;
}
