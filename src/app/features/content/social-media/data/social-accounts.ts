import type { SocialMediaModuleSettings, SocialNetwork } from './social-media.model';

export interface SocialAccount {
  network: SocialNetwork;
  name: string;
  /** The translation key of the text that says what a tap does. */
  label: string;
  /**
   * The URL segments of the account's page, after the module's URL. Undefined if a tap opens the social network's own
   * site.
   */
  segments?: string[];
}

/** Returns the accounts that a module has configured, in the order of the module's list. */
export function socialAccountsOf(module: SocialMediaModuleSettings): SocialAccount[] {
  const account = (network: SocialNetwork, name: string | null | undefined, label: string, segments?: string[]) =>
    name ? [{ network, name, label, segments }] : [];
  const embedded = (network: SocialNetwork, name: string | null | undefined, label: string) =>
    account(network, name, label, [network, name ?? '']);

  return [
    ...embedded('facebook', module.facebook_username, 'SOCIAL_MEDIA_FACEBOOK'),
    ...account('instagram', module.instagram_username, 'SOCIAL_MEDIA_INSTAGRAM'),
    ...account('linkedin', module.linkedin, 'SOCIAL_MEDIA_LINKEDIN'),
    ...embedded('snapchat', module.snapchat_username, 'SOCIAL_MEDIA_SNAPCHAT'),
    ...account('twitter', module.twitter_username, 'SOCIAL_MEDIA_TWITTER', ['twitter']),
    ...embedded('youtube', module.youtube_username, 'SOCIAL_MEDIA_YOUTUBE'),
    ...account('twitter', module.twitter_hashtags?.join(', '), 'SOCIAL_MEDIA_TWITTER_HASHTAG', ['twitter-hashtags']),
  ];
}
