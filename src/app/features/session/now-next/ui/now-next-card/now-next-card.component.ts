import { Component, computed, input, output } from '@angular/core';
import { clockText } from '@core/util/time/clock-text';
import { injectNow } from '@core/util/time/ticker.service';
import { NowNextItemTypeEnum, type ScheduledItem } from '@features/agenda/personal-agenda/data/scheduled-item.model';
import { TranslatePipe } from '@ngx-translate/core';
import { ImageDimensionsPipe } from '@shared/pipes/image-dimensions.pipe';
import { UnlessBrokenPipe } from '@shared/pipes/unless-broken.pipe';
import { nextItemStatus } from '../../data/now-next-rules';

const SESSION_PLACEHOLDER = '/assets/images/now-next/session-placeholder.png';
const MEETING_PLACEHOLDER = '/assets/images/now-next/meeting-placeholder.png';

interface Card {
  title: string | null;
  image?: string | null;
  placeholder: string;
  location?: string;
  isUsingAppBannerAsLogo?: boolean;
}

@Component({
  selector: 'pv-now-next-card',
  imports: [ImageDimensionsPipe, TranslatePipe, UnlessBrokenPipe],
  templateUrl: './now-next-card.component.html',
  styleUrl: './now-next-card.component.scss',
})
export class NowNextCardComponent {
  private readonly now = injectNow(1000);

  readonly item = input.required<ScheduledItem>();
  readonly appBanner = input<string | null>();
  readonly itemClicked = output();

  protected readonly status = computed(() => nextItemStatus(this.item(), this.now()));
  protected readonly countdown = computed(() =>
    clockText(Math.floor((Date.parse(this.item().start) - this.now()) / 1000)),
  );

  protected readonly card = computed((): Card => {
    const { type, title, session } = this.item();
    if (type === NowNextItemTypeEnum.Meeting || !session) return { title, placeholder: MEETING_PLACEHOLDER };
    return {
      title: session.title,
      location: session.location?.find(({ is_active }) => is_active)?.location_name,
      image: session.image_url || this.appBanner(),
      placeholder: SESSION_PLACEHOLDER,
      isUsingAppBannerAsLogo: !session.image_url && !!this.appBanner(),
    };
  });
}
