import { provideTitleSelector } from '@core/app/title/title-selectors';
import { provideNotFoundOn } from '@core/routing/not-found-failures';
import { provideEffects } from '@ngrx/effects';
import { provideState } from '@ngrx/store';
import { MapDetailActions } from './map.actions';
import { MapEffects } from './map.effects';
import { mapFeature } from './map.reducer';

export function provideMaps() {
  return [
    provideState(mapFeature),
    provideEffects(MapEffects),
    provideTitleSelector('mapDetail', mapFeature.selectTitle),
    provideNotFoundOn(MapDetailActions.loadFailure),
  ];
}
