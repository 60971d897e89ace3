/** Both texts are the organiser's HTML. */
export interface TermsAndConditions {
  /** How personal data is processed, in short. */
  synopsis: string;
  /** The whole privacy policy. */
  terms: string;
}
