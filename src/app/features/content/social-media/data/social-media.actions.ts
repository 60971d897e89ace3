import { createActionGroup, emptyProps, props } from '@ngrx/store';
import type { SocialAccount } from './social-accounts';
import type { SocialMediaModuleSettings, TweetPage, TweetPageDirection, TwitterPageMode } from './social-media.model';

export interface TwitterFeed {
  moduleId: number;
  mode: TwitterPageMode;
}

export const SocialMediaListPageActions = createActionGroup({
  source: 'Social Media List Page',
  events: {
    'Enter Page': props<{ socialMediaModuleId: number }>(),
    'Go To Account': props<{ account: SocialAccount; moduleId: number; replaceUrl?: boolean }>(),
    'Leave Page': emptyProps(),
  },
});

export const TwitterPageActions = createActionGroup({
  source: 'Twitter Page',
  events: {
    'Enter Page': props<TwitterFeed>(),
    'Get More Tweets': props<TwitterFeed & { direction: TweetPageDirection }>(),
    'Leave Page': emptyProps(),
  },
});

export const SocialMediaApiActions = createActionGroup({
  source: 'Social Media Api',
  events: {
    'Get Social Media List Page Data Success': props<{ socialMediaModule: SocialMediaModuleSettings }>(),
    'Get Social Media List Page Data Failure': props<{ error: unknown }>(),
    'Get Twitter Page Data Success': props<{ page: TweetPage; module: SocialMediaModuleSettings }>(),
    'Get Twitter Page Data Failure': props<{ error: unknown }>(),
    'Get More Tweets Success': props<{ page?: TweetPage; direction: TweetPageDirection }>(),
    'Get More Tweets Failure': props<{ error: unknown }>(),
  },
});
