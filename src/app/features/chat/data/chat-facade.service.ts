import { Service } from '@angular/core';
import { StoreFacade } from '@core/util/store/store-facade';
import { distinctUntilChanged, map } from 'rxjs';
import type { ChatPlace } from './chat.model';
import { chatFeature } from './chat.reducer';
import { ChatSelectors } from './chat.selectors';

@Service()
export class ChatFacadeService extends StoreFacade {
  getChats() {
    return this.store.select(chatFeature.selectChats);
  }

  getListStatus() {
    return this.store.select(chatFeature.selectStatus);
  }

  getListView(place: ChatPlace) {
    return this.store.select(ChatSelectors.selectListView(place));
  }

  getDetails() {
    return this.store.select(chatFeature.selectDetails);
  }

  getDetailView(place: ChatPlace) {
    return this.store.select(ChatSelectors.selectDetailView(place));
  }

  getState() {
    return this.store.select(chatFeature.selectChatState);
  }

  getPopup() {
    return this.store.select(chatFeature.selectPopup);
  }

  getPopupOpen() {
    return this.getPopup().pipe(
      map(({ open }) => open),
      distinctUntilChanged(),
    );
  }
}
