import { booleanAttribute, Component, computed, input } from '@angular/core';
import { SafeHtmlDirective } from '@core/content/html/safe-html.directive';
import { TranslatePipe } from '@ngx-translate/core';
import { DateFormatPipe } from '@shared/pipes/date-format.pipe';
import { UnlessBrokenPipe } from '@shared/pipes/unless-broken.pipe';
import { getTwitterUserUrl } from '../../data/social-media-urls';
import type { TwitterStatus } from '../../data/social-media.model';
import { TweetMediaComponent } from '../tweet-media.component';
import { TwitterStatusPipe } from './twitter-status.pipe';

/**
 * Matches, for example, "Wed Oct 10 20:19:24 +0000 2018". `createdAt` rearranges such a date, because browsers aren't
 * required to parse this format.
 */
const TWITTER_DATE = /^\w{3} (\w{3}) (\d\d) ([\d:]{8} [+-]\d{4}) (\d{4})$/;

@Component({
  selector: 'pv-tweet',
  imports: [DateFormatPipe, SafeHtmlDirective, TranslatePipe, TweetMediaComponent, TwitterStatusPipe, UnlessBrokenPipe],
  templateUrl: './tweet.component.html',
  styleUrl: './tweet.component.scss',
  host: { '[class.quoted]': 'isQuotedTweet()' },
})
export class TweetComponent {
  readonly status = input.required<TwitterStatus>();
  readonly isQuotedTweet = input(false, { transform: booleanAttribute });

  protected readonly urlOf = getTwitterUserUrl;
  protected readonly displayedTweet = computed(() => this.status().retweeted_status ?? this.status());
  protected readonly createdAt = computed(() => this.displayedTweet().created_at.replace(TWITTER_DATE, '$2 $1 $4 $3'));
}
