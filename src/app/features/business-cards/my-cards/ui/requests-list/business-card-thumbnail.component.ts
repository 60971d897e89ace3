import { Component, computed, inject, input } from '@angular/core';
import type { PersonIdentity } from '@core/people/person-inline.model';
import type { BusinessCardDesign } from '@shared/business-card/business-card-design.model';
import { BusinessCardIconsComponent } from '@shared/business-card/business-card-icons.component';
import { cardStyles } from '@shared/business-card/card-styles';
import { EVENT_CARD_BACKGROUND } from '@shared/business-card/event-card-background.token';

@Component({
  selector: 'pv-business-card-thumbnail',
  imports: [BusinessCardIconsComponent],
  template: '<pv-business-card-icons size="thumbnail" [person]="person()" />',
  styles: `
    @use 'business-card' as card;

    :host {
      @include card.thumbnail-shape;
      @include card.cover;

      display: grid;
      place-items: center;
      box-shadow: var(--pv-shadow-card);
    }
  `,
  host: { '[style]': 'cardStyle()' },
})
export class BusinessCardThumbnailComponent {
  private readonly eventBackground = inject(EVENT_CARD_BACKGROUND);

  readonly design = input.required<BusinessCardDesign>();
  readonly person = input.required<PersonIdentity>();

  protected readonly cardStyle = computed(() => cardStyles(this.design(), this.eventBackground()));
}
