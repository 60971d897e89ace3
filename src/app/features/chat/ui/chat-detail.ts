import { computed, effect, inject, untracked, type Signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { FormControl } from '@angular/forms';
import { AuthenticationFacadeService } from '@core/authentication/authentication-facade.service';
import { matchStoredMessages } from '@core/data/drafts/outgoing-message';
import { PersonHeaderAction } from '@features/people/ui/person-header/person-header-action';
import { injectChatDrafts } from '../data/chat-drafts';
import { ChatFacadeService } from '../data/chat-facade.service';
import { ChatDetailActions } from '../data/chat.actions';
import { CHAT_PLACE } from './chat-place.token';

/**
 * The behaviour of an open chat, for the `chat-v1` and `chat-v2` designs. Create it in a component's field initialiser.
 */
export class ChatDetail {
  private readonly drafts = injectChatDrafts();
  private readonly facade = inject(ChatFacadeService);
  private readonly place = inject(CHAT_PLACE);

  private readonly chats = toSignal(this.facade.getChats(), { requireSync: true });

  readonly draft = new FormControl('', { nonNullable: true });
  readonly view = toSignal(this.facade.getDetailView(this.place), { requireSync: true });
  readonly me = toSignal(inject(AuthenticationFacadeService).getAuthenticatedPerson());
  readonly isSending = computed(() => this.drafts.inFlight(this.chatId()).length > 0);
  /** The messages that are being sent and aren't in the history yet. */
  readonly outgoingMessages = computed(() => {
    const ownMessages = this.view().lines.flatMap(({ message, sentByPeer }) => (sentByPeer ? [] : message));
    const sending = this.drafts.inFlight(this.chatId());
    const stored = matchStoredMessages(sending, ownMessages);
    return sending.filter(({ id }) => !stored.has(id));
  });
  readonly headerActions = { [PersonHeaderAction.Chat]: false };

  constructor(private readonly chatId: Signal<number>) {
    this.drafts.bindControl(this.draft, chatId);
    effect((onCleanup) => {
      const id = chatId();
      untracked(() => this.facade.dispatch(ChatDetailActions.enter({ place: this.place, chatId: id })));
      onCleanup(() => this.facade.dispatch(ChatDetailActions.leave({ place: this.place })));
    });
  }

  send(): void {
    const chatId = this.chatId();
    // If the chat's history is still loading, takes the newest message from the list of chats.
    const lastMessage = this.chats().find(({ id }) => id === chatId)?.r_last_message;
    const newest = this.view().lines.at(-1)?.message ?? lastMessage;
    for (const message of this.drafts.startSending(chatId, newest?.id))
      this.facade.dispatch(ChatDetailActions.sendMessage({ chatId, message }));
  }
}
