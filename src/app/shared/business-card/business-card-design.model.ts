/** The look of a user's business card, and the fields that it shows. */
export interface BusinessCardDesign {
  /** "app" for the event's own image, the name of a built-in background, or an image URL. */
  background: string | null;
  /** An image URL. Overrides `background`. */
  custom_background: string | null;
  /** A CSS colour. Overrides `background` and `custom_background`. */
  custom_card_color: string | null;
  /** White if empty. */
  custom_text_color: string | null;
  company_logo: string | null;
  /** The names of the `CardPerson` fields to show. */
  profile_fields?: string[] | null;
  /** The names of the social networks to show. */
  social_fields?: string[] | null;
}
