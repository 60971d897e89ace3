/** Both properties contain the organiser's HTML. */
export interface TermsAndConditions {
  /** A summary of how personal data is processed. */
  synopsis: string;
  /** The whole privacy policy. */
  terms: string;
}
