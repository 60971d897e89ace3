import { Service } from '@angular/core';
import { StoreFacade } from '@core/util/store/store-facade';
import { sessionNotesTabFeature } from './notes-tab.reducer';

@Service()
export class NotesTabFacadeService extends StoreFacade {
  getNotesTab() {
    return this.store.select(sessionNotesTabFeature.selectSessionNotesTabState);
  }
}
