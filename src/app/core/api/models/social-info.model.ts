/** One social link of a person. */
export interface SocialInfo {
  /** Absent until the link is stored. */
  uuid?: string;
  /** The network: "facebook", "twitter", "linkedin", "snapchat", "instagram" or "youtube". */
  site: string;
  /** A profile URL or a user name, as entered. */
  info: string | null;
  /** The person's id. */
  profile: number;
}
