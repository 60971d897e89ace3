import { computed, effect, inject, untracked, type Signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { FormControl } from '@angular/forms';
import { AuthenticationFacadeService } from '@core/authentication/authentication-facade.service';
import { PersonHeaderAction } from '@features/people/ui/person-header/person-header-action';
import { ChatFacadeService } from '../data/chat-facade.service';
import { ChatDetailActions } from '../data/chat.actions';
import { findStored, returnedTexts } from '../data/outgoing';
import { CHAT_PLACE } from './chat-place.token';

/** The behaviour of an open chat, whichever look it has. Create it in a component's field. */
export class ChatDetail {
  private readonly facade = inject(ChatFacadeService);
  private readonly place = inject(CHAT_PLACE);
  /** The start of the draft that has come back unsent. */
  private takenBack = '';

  readonly draft = new FormControl('', { nonNullable: true });
  readonly view = toSignal(this.facade.getDetailView(this.place), { requireSync: true });
  readonly me = toSignal(inject(AuthenticationFacadeService).getAuthenticatedPerson());
  /** What is on its way, and not listed among the messages yet. */
  readonly outgoing = computed(() => {
    const { lines, sending } = this.view();
    const mine = lines.flatMap(({ message, sentByPeer }) => (sentByPeer ? [] : message));
    return sending.filter((sent) => !findStored(sent, mine));
  });
  readonly headerActions = { [PersonHeaderAction.Chat]: false };

  constructor(private readonly chatId: Signal<number>) {
    effect((onCleanup) => {
      const id = chatId();
      onCleanup(untracked(() => this.enter(id)));
    });
  }

  send(): void {
    const text = this.takeDraft();
    if (text) this.facade.dispatch(ChatDetailActions.sendMessage({ chatId: this.chatId(), text }));
  }

  /** Gives what leaves the chat again. */
  private enter(chatId: number): () => void {
    const { facade, place } = this;
    facade.dispatch(ChatDetailActions.enter({ place, chatId }));
    const returns = facade.getState().subscribe(({ unsent, sending }) => {
      const { refused, typed } = returnedTexts(unsent[chatId], sending[chatId]);
      if (refused.length + typed.length === 0) return;
      this.takeBack(refused, typed);
      facade.dispatch(ChatDetailActions.takeBackUnsent({ chatId }));
    });
    return () => {
      returns.unsubscribe();
      facade.dispatch(ChatDetailActions.leave({ place, draft: this.takeDraft() }));
    };
  }

  private takeDraft(): string {
    const text = this.draft.value;
    this.draft.reset();
    this.takenBack = '';
    return text;
  }

  /** Refused texts go after those that came back before them, and before whatever has been typed since. */
  private takeBack(refused: string[], typed: string[]): void {
    const earlier = this.draft.value.startsWith(this.takenBack) ? this.takenBack : '';
    const later = this.draft.value.slice(earlier.length).replace(/^\n/, '');
    this.takenBack = [earlier, ...refused].filter(Boolean).join('\n');
    this.draft.setValue([this.takenBack, later, ...typed].filter(Boolean).join('\n'));
  }
}
