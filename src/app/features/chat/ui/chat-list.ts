import { inject } from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { SearchService } from '@core/data/search/search.service';
import { injectSearchControl } from '@core/navigation/history/restored-search';
import { ChatFacadeService } from '../data/chat-facade.service';
import { ChatListActions } from '../data/chat.actions';
import { CHAT_PLACE } from './chat-place.token';

/**
 * The behaviour of the list of chats, for the `chat-v1` and `chat-v2` designs. Create it in a component's field
 * initialiser.
 */
export class ChatList {
  private readonly facade = inject(ChatFacadeService);
  private readonly place = inject(CHAT_PLACE);

  readonly search = injectSearchControl(`chats in the ${this.place}`);
  readonly view = toSignal(this.facade.getListView(this.place), { requireSync: true });

  constructor() {
    this.facade.dispatch(ChatListActions.enterListPage());
    inject(SearchService)
      .getSearchObservable(this.search)
      .pipe(takeUntilDestroyed())
      .subscribe((searchTerm) => this.facade.dispatch(ChatListActions.submitSearch({ place: this.place, searchTerm })));
  }

  goToChat(chatId: number): void {
    this.facade.dispatch(ChatListActions.goToChat({ chatId }));
  }
}
