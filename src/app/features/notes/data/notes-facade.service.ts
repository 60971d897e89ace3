import { Service } from '@angular/core';
import { StoreFacade } from '@core/util/store/store-facade';
import { notesSelectors } from './notes.selectors';

@Service()
export class NotesFacadeService extends StoreFacade {
  getListView() {
    return this.store.select(notesSelectors.selectListView);
  }

  getNoteView() {
    return this.store.select(notesSelectors.selectNoteView);
  }
}
