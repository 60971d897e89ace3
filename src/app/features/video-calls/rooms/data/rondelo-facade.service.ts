import { Service } from '@angular/core';
import { StoreFacade } from '@core/util/store/store-facade';
import { rondeloFeature } from './rondelo.reducer';

@Service()
export class RondeloFacade extends StoreFacade {
  getRooms() {
    return this.store.select(rondeloFeature.selectRondeloState);
  }
}
