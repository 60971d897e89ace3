/** The fields for showing a person's picture and name. Every person record includes them. */
export interface PersonIdentity {
  id?: number;
  title?: string | null;
  first_name?: string | null;
  last_name?: string | null;
  pronouns?: string | null;
  app_picture?: string | null;
}

/** A person embedded in another record. */
export interface PersonInline extends PersonIdentity {
  /** The person id, a different number from the account id. */
  id: number;
  job_title?: string | null;
  company?: string | null;
}
