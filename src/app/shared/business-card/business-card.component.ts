import { booleanAttribute, Component, computed, inject, input } from '@angular/core';
import type { SocialInfo } from '@core/api/models/social-info.model';
import { UrlUtilityService } from '@core/content/links/url-utility.service';
import { IconComponent } from '../icon/icon.component';
import { socialProfileUrl } from '../social-media/social-profile-url';
import type { BusinessCardDesign } from './business-card-design.model';
import { BusinessCardIconsComponent } from './business-card-icons.component';
import type { CardPerson } from './card-person.model';
import { cardStyles } from './card-styles';
import { cardTexts } from './card-texts';
import { EVENT_CARD_BACKGROUND } from './event-card-background.token';

/** A business card. Set `stacked` for a card in a stack, to show only its name and pictures. */
@Component({
  selector: 'pv-business-card',
  imports: [BusinessCardIconsComponent, IconComponent],
  templateUrl: './business-card.component.html',
  styleUrl: './business-card.component.scss',
  host: { '[style]': 'inlineStyles()', '[class.stacked]': 'stacked()' },
})
export class BusinessCardComponent {
  private readonly eventBackground = inject(EVENT_CARD_BACKGROUND);
  private readonly urlUtility = inject(UrlUtilityService);

  readonly design = input.required<BusinessCardDesign>();
  readonly person = input.required<CardPerson>();
  readonly socialInfo = input<readonly SocialInfo[]>([]);
  readonly stacked = input(false, { transform: booleanAttribute });

  protected readonly inlineStyles = computed(() => cardStyles(this.design(), this.eventBackground()));
  protected readonly texts = computed(() => cardTexts(this.person(), this.design().profile_fields));
  protected readonly socials = computed(() =>
    this.socialInfo().filter(({ site }) => this.design().social_fields?.includes(site)),
  );

  protected open(social: SocialInfo): void {
    void this.urlUtility.open(socialProfileUrl(social, 'person'));
  }
}
