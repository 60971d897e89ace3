import { Service } from '@angular/core';
import { StoreFacade } from '@core/util/store/store-facade';
import { PeopleSelectors } from './people.selectors';

@Service()
export class PeopleFacadeService extends StoreFacade {
  getDetail() {
    return this.store.select(PeopleSelectors.selectDetail);
  }

  getPerson() {
    return this.store.select(PeopleSelectors.selectPerson);
  }

  getDocuments(language: string) {
    return this.store.select(PeopleSelectors.selectDocuments(language));
  }

  getSessions() {
    return this.store.select(PeopleSelectors.selectSessions);
  }

  getListView() {
    return this.store.select(PeopleSelectors.selectListView);
  }
}
