import { inject } from '@angular/core';
import { provideState, Store } from '@ngrx/store';
import { EVENT_CARD_BACKGROUND } from '@shared/business-card/event-card-background.token';
import { businessCardsFeature } from './data/business-cards.reducer';

export function provideBusinessCards() {
  return [
    provideState(businessCardsFeature),
    {
      provide: EVENT_CARD_BACKGROUND,
      useFactory: () => inject(Store).selectSignal(businessCardsFeature.selectEventBackground),
    },
  ];
}
