import { inject, Service } from '@angular/core';
import { ApiClient } from '@core/api/http/api-client.service';
import { apiPath } from '@core/api/http/api-path';
import { modulePath } from '@core/api/http/module-path';
import type { SocialMediaModuleSettings, TweetPage, TwitterPageMode } from './social-media.model';

const TWEET_LISTS = { user: 'username-tweets', hashtags: 'hashtag-tweets' };

@Service()
export class SocialMediaApiService {
  private readonly api = inject(ApiClient);

  getSocialMediaModule(appName: string, moduleId: number) {
    return this.api.get<SocialMediaModuleSettings>(appName, modulePath('socialmedia', moduleId));
  }

  /** Fetches the newest tweets. With a `cursor`, fetches the next page of older or newer tweets. */
  getTweets(appName: string, moduleId: number, mode: TwitterPageMode, cursor?: Omit<TweetPage, 'statuses'>) {
    return this.api.get<TweetPage>(appName, apiPath`/modules/${moduleId}/socialmedia/${TWEET_LISTS[mode]}/`, cursor);
  }
}
