import { Component, computed, inject, input } from '@angular/core';
import { SafeUrlPipe } from '@core/content/html/safe-url.pipe';
import { OutsidePageService } from '@core/content/links/outside-page.service';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslatePipe } from '@ngx-translate/core';
import { ContentPageComponent } from '@shared/page/content-page.component';
import {
  getFacebookIframeConfig,
  getProfileUrl,
  getSnapchatImageUrl,
  getYoutubeIframeUrl,
} from '../../data/social-media-urls';

/** Embeds the social network's widget for the account in the URL, and links to the network's site. */
@Component({
  selector: 'pv-network-page',
  imports: [ContentPageComponent, IonButton, SafeUrlPipe, TranslatePipe],
  templateUrl: './network-page.component.html',
  styleUrl: './network-page.component.scss',
})
export class NetworkPageComponent {
  protected readonly outsidePages = inject(OutsidePageService);

  readonly network = input.required<'facebook' | 'youtube' | 'snapchat'>();
  readonly username = input.required<string>();

  protected readonly facebook = computed(() => getFacebookIframeConfig(this.username(), document.body));
  protected readonly youtubeUrl = computed(() => getYoutubeIframeUrl(this.username()));
  protected readonly snapcodeUrl = computed(() => getSnapchatImageUrl(this.username()));
  protected readonly profileUrl = computed(() => getProfileUrl(this.network(), this.username()));
}
