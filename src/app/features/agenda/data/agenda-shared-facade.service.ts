import { Service } from '@angular/core';
import { StoreFacade } from '@core/util/store/store-facade';
import { selectPersonalAgenda } from './agenda.selectors';

@Service()
export class AgendaSharedFacadeService extends StoreFacade {
  /** The ids of the sessions in the user's schedule. */
  getPersonalAgenda() {
    return this.store.select(selectPersonalAgenda);
  }
}
