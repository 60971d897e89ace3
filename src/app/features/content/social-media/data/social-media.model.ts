export interface SocialMediaModuleSettings {
  /** The module's id. */
  id: number;
  facebook_username?: string | null;
  twitter_username?: string | null;
  youtube_username?: string | null;
  snapchat_username?: string | null;
  instagram_username?: string | null;
  /** The last segment of the company page's URL. */
  linkedin?: string | null;
  twitter_hashtags?: string[] | null;
}

export type SocialNetwork = 'facebook' | 'instagram' | 'linkedin' | 'snapchat' | 'twitter' | 'youtube';

/** Whether a page shows the account's own tweets, or all people's tweets with the module's hashtags. */
export type TwitterPageMode = 'user' | 'hashtags';

/** "next" loads older tweets, and "previous" loads newer tweets. */
export type TweetPageDirection = 'next' | 'previous';

/** The cursors `max_id` and `since_id` are strings, because they may exceed a number's precision. */
export interface TweetPage {
  statuses: TwitterStatus[];
  max_id?: string | null;
  since_id?: string | null;
}

export interface TweetMedia {
  /** "photo", "video" or "animated_gif". */
  type: string;
  /** The short link to the media in the tweet's text. */
  url: string;
  media_url_https: string;
  video_info?: { variants?: { url?: string }[] };
}

export interface TwitterStatus {
  /** Contains HTML entities, such as `&amp;`. */
  full_text?: string;
  created_at: string;
  retweet_count: number;
  favorite_count: number;
  /** Null if the account has been deleted. */
  user: { name: string; screen_name: string; profile_image_url_https?: string } | null;
  entities?: {
    hashtags?: { text: string }[];
    urls?: { url: string; display_url: string }[];
    user_mentions?: { screen_name: string }[];
    symbols?: { text: string }[];
  };
  extended_entities?: { media?: TweetMedia[] };
  retweeted_status?: TwitterStatus;
  quoted_status?: TwitterStatus;
}
