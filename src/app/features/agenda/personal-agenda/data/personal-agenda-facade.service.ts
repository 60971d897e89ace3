import { Service } from '@angular/core';
import { StoreFacade } from '@core/util/store/store-facade';
import { personalAgendaFeature } from './personal-agenda.reducer';

@Service()
export class PersonalAgendaFacadeService extends StoreFacade {
  getPersonalAgendaPageState() {
    return this.store.select(personalAgendaFeature.selectPersonalAgendaState);
  }
}
