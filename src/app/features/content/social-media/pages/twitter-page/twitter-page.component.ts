import { Component, computed, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { ActivatedRoute } from '@angular/router';
import { OutsidePageService } from '@core/content/links/outside-page.service';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslatePipe } from '@ngx-translate/core';
import { IconComponent } from '@shared/icon/icon.component';
import { NoDataComponent } from '@shared/no-data/no-data.component';
import { onModulePage } from '@shared/page-hooks/on-module-page';
import { ContentPageComponent } from '@shared/page/content-page.component';
import { SocialMediaFacadeService } from '../../data/social-media-facade.service';
import { getProfileUrl, getTwitterSearchUrl } from '../../data/social-media-urls';
import { TwitterPageActions } from '../../data/social-media.actions';
import type { TweetPageDirection, TwitterPageMode } from '../../data/social-media.model';
import { TweetListComponent } from '../../ui/tweet-list/tweet-list.component';

@Component({
  selector: 'pv-twitter-page',
  imports: [ContentPageComponent, IconComponent, IonButton, NoDataComponent, TranslatePipe, TweetListComponent],
  templateUrl: './twitter-page.component.html',
  styleUrl: './twitter-page.component.scss',
})
export class TwitterPageComponent {
  private readonly socialMedia = inject(SocialMediaFacadeService);
  // Reads the mode only once, because each mode has its own route.
  private readonly mode = inject(ActivatedRoute).snapshot.data['mode'] as TwitterPageMode;

  protected readonly outsidePages = inject(OutsidePageService);
  protected readonly moduleId = onModulePage({
    enter: (moduleId) => this.socialMedia.dispatch(TwitterPageActions.enterPage({ moduleId, mode: this.mode })),
    leave: () => this.socialMedia.dispatch(TwitterPageActions.leavePage()),
  });
  protected readonly view = toSignal(this.socialMedia.getTwitterView(), { requireSync: true });
  protected readonly feed = computed(() => {
    const { module } = this.view();
    const username = module?.twitter_username ?? '';
    const hashtags = module?.twitter_hashtags ?? [];
    return this.mode === 'user'
      ? { title: username, url: getProfileUrl('twitter', username) }
      : { title: hashtags.join(', '), url: getTwitterSearchUrl(hashtags.join(' OR ')) };
  });

  protected getMore(direction: TweetPageDirection): void {
    this.socialMedia.dispatch(
      TwitterPageActions.getMoreTweets({ moduleId: this.moduleId(), mode: this.mode, direction }),
    );
  }
}
