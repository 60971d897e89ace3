import { inject } from '@angular/core';
import { provideEffects } from '@ngrx/effects';
import { provideState, Store } from '@ngrx/store';
import { EVENT_CARD_BACKGROUND } from '@shared/business-card/event-card-background.token';
import { BusinessCardsEffects } from './data/business-cards.effects';
import { businessCardsFeature } from './data/business-cards.reducer';

export function provideBusinessCards() {
  return [
    provideState(businessCardsFeature),
    provideEffects(BusinessCardsEffects),
    {
      provide: EVENT_CARD_BACKGROUND,
      useFactory: () => inject(Store).selectSignal(businessCardsFeature.selectEventBackground),
    },
  ];
}
