import { inject, Injectable } from '@angular/core';
import { injectAppName } from '@core/app/current-app-name';
import { AuthenticationFacadeService } from '@core/authentication/authentication-facade.service';
import { AuthenticationSelectors } from '@core/authentication/authentication.selectors';
import type { OutgoingMessage } from '@core/data/drafts/outgoing-message';
import { FailedPageService } from '@core/data/loading/failed-page.service';
import { LiveReader } from '@core/data/loading/live-reader.service';
import { CustomNotificationRulesService } from '@core/data/realtime/custom-notification-rules.service';
import { write } from '@core/data/writing/write';
import { StorageService } from '@core/device/storage/storage.service';
import { ToastService } from '@core/overlays/notifications/toast.service';
import { UnsentTextService } from '@core/overlays/notifications/unsent-text.service';
import { fullName } from '@core/people/full-name';
import { createSideEffect } from '@core/util/store/create-side-effect';
import { becomesVisible$ } from '@core/util/streams/becomes-visible';
import { PeopleApiService } from '@features/people/data/people-api.service';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { Store, type Action } from '@ngrx/store';
import {
  defer,
  distinctUntilChanged,
  EMPTY,
  filter,
  first,
  forkJoin,
  map,
  merge,
  mergeMap,
  NEVER,
  of,
  skip,
  switchMap,
  tap,
  type Observable,
} from 'rxjs';
import { ChatApiService } from './chat-api.service';
import { injectChatDrafts } from './chat-drafts';
import { ChatFacadeService } from './chat-facade.service';
import { isUnread, otherPeer } from './chat-rules';
import { ChatActions, ChatApiActions, ChatDetailActions, ChatListActions, ChatPopupActions } from './chat.actions';
import type { ChatMessage, ChatPeer, ChatPlace } from './chat.model';
import { chatFeature } from './chat.reducer';

/** The storage key for the id of the last message that the user has read. */
const lastReadKey = (appName: string) => `${appName}-chat-read`;

/** Loads the open chats, marks their messages as read, and sends messages. */
@Injectable()
export class ChatDetailEffects {
  private readonly actions$ = inject(Actions);
  private readonly api = inject(ChatApiService);
  private readonly appName = injectAppName();
  private readonly drafts = injectChatDrafts();
  private readonly facade = inject(ChatFacadeService);
  private readonly failedPageService = inject(FailedPageService);
  private readonly peopleApi = inject(PeopleApiService);
  private readonly reader = inject(LiveReader);
  private readonly storage = inject(StorageService);
  private readonly store = inject(Store);
  private readonly toasts = inject(ToastService);
  private readonly unsentTextWarning = inject(UnsentTextService);

  private readonly state = this.store.selectSignal(chatFeature.selectChatState);
  private readonly me$ = inject(AuthenticationFacadeService).getAuthenticatedPerson();
  private readonly me = this.store.selectSignal(AuthenticationSelectors.selectAuthenticatedPerson);

  readonly loadOpenChats$ = createEffect(() => merge(this.followDetail('page'), this.followDetail('popup')));

  readonly markVisibleChatRead$ = createEffect(() =>
    merge(
      this.actions$.pipe(
        ofType(
          ChatApiActions.getChatDetailSuccess,
          ChatActions.realtimeNewMessage,
          ChatApiActions.getInlineRealtimeChatSuccess,
        ),
        map((action) => ('message' in action ? action.message.chat : action.chatId)),
      ),
      // Messages that arrive while the app is hidden are marked as read when it is visible again.
      becomesVisible$.pipe(mergeMap(() => this.unreadIds())),
    ).pipe(
      filter((chatId) => !document.hidden && this.isVisible(chatId)),
      map((chatId) => ChatDetailActions.markLatestRead({ chatId })),
    ),
  );

  /**
   * If the other person was deleted, a chat can't open and would stay unread. This marks it as read when the user tries
   * to open it.
   */
  readonly markReadWithoutPeer$ = createEffect(() =>
    this.actions$.pipe(
      ofType(ChatDetailActions.enter),
      filter(({ chatId }) => {
        const chat = this.state().chats.find(({ id }) => id === chatId);
        return !!chat && !otherPeer(chat, this.me()?.id);
      }),
      map(({ chatId }) => ChatDetailActions.markLatestRead({ chatId })),
    ),
  );

  readonly markRead$ = createEffect(() =>
    write({
      on: [ChatDetailActions.markLatestRead],
      key: ({ chatId }) => chatId,
      enqueue: true,
      send: ({ chatId }, app) => {
        const me = this.me();
        const chat = this.state().chats.find(({ id }) => id === chatId);
        const message = chat?.r_last_message;
        // A request marks the whole chat as read, so no request is needed if the last message has been read.
        if (!me || (message && !isUnread(chat, me.id))) return EMPTY;
        return this.api.markRead(app, chatId).pipe(
          mergeMap(() => {
            if (!message) return [];
            this.storage.setStorageItem(lastReadKey(app), message.id);
            return [ChatApiActions.markReadSuccess({ message: { ...message, read_by: [me.id] } })];
          }),
        );
      },
      failure: ChatApiActions.markReadFailure,
      suppressErrorToast: true,
    }),
  );

  /**
   * Marks chats as read that the user has read in another browser tab, because the server sends no realtime message
   * about this.
   */
  readonly syncReadAcrossTabs$ = createEffect(() =>
    this.me$.pipe(
      filter(Boolean),
      switchMap((me) =>
        this.storage.watch(lastReadKey(this.appName())).pipe(
          skip(1),
          map((read) => this.state().chats.find((chat) => chat.r_last_message?.id === read)?.r_last_message),
          filter(Boolean),
          map((message) => ChatApiActions.markReadSuccess({ message: { ...message, read_by: [me.id] } })),
        ),
      ),
    ),
  );

  readonly sendMessage$ = createEffect(() =>
    write({
      on: [ChatDetailActions.sendMessage],
      key: ({ chatId }) => chatId,
      enqueue: true,
      send: ({ chatId, message: sent }, app) =>
        this.drafts
          .deliver(chatId, sent, this.api.sendMessage(app, chatId, sent.text), this.findCopy(app, chatId, sent))
          .pipe(
            tap({ error: (error: unknown) => this.reportUnsentMessage(chatId, error) }),
            map((message) => ChatApiActions.sendMessageSuccess({ message })),
          ),
      failure: ChatApiActions.sendMessageFailure,
      suppressErrorToast: true,
    }),
  );

  readonly settleDrafts$ = createSideEffect(
    [ChatApiActions.getChatDetailSuccess, ChatActions.realtimeNewMessage],
    (action) => {
      const [chatId, messages] =
        'message' in action ? [action.message.chat, [action.message]] : [action.chatId, action.messages];
      this.drafts.removeStored(chatId, this.ownMessagesIn(messages));
    },
  );

  readonly dismissUnsentWarning$ = createSideEffect([ChatDetailActions.enter], ({ chatId }) =>
    this.unsentTextWarning.dismiss(`in chat ${chatId}`),
  );

  constructor() {
    inject(CustomNotificationRulesService).isFromChatPartner = (title) => {
      const { chats, details } = this.state();
      // A notification's title identifies the sender only by name. If several people in the user's chats have this
      // name, the sender is unknown, and this returns `false`.
      const chatsWithName = chats.filter(({ id }) => {
        const name = fullName(this.peerOf(id));
        return name && title.includes(name);
      });
      return chatsWithName.length === 1 && chatsWithName[0]?.id === details.popup?.chatId;
    };
  }

  /** Finds the server's copy of a message whose response was lost: in the store, or else with a request. */
  private findCopy(app: string, chatId: number, sent: OutgoingMessage): Observable<ChatMessage | undefined> {
    const copyAmong = (messages: readonly ChatMessage[] = []) =>
      this.drafts.findCopy(chatId, sent, this.ownMessagesIn(messages));
    return defer(() => {
      const copy = copyAmong(this.state().messages[chatId]);
      return copy ? of(copy) : this.api.getMessages(app, chatId).pipe(map(copyAmong));
    });
  }

  private reportUnsentMessage(chatId: number, error: unknown): void {
    if (this.isVisible(chatId)) {
      this.toasts.errorUnlessShown(error);
      return;
    }
    this.unsentTextWarning.show(`in chat ${chatId}`, {
      to: this.peerOf(chatId),
      texts: () => this.drafts.failedMessages(chatId).map(({ text }) => text),
      action: ChatListActions.goToChat({ chatId }),
    });
  }

  private peerOf(chatId: number): ChatPeer | undefined {
    const chat = this.state().chats.find(({ id }) => id === chatId);
    return chat && otherPeer(chat, this.me()?.id);
  }

  private isVisible(chatId: number): boolean {
    return Object.values(this.state().details).some((detail) => detail?.chatId === chatId);
  }

  private unreadIds(): number[] {
    const me = this.me();
    return me ? this.state().chats.flatMap((chat) => (isUnread(chat, me.id) ? chat.id : [])) : [];
  }

  private ownMessagesIn(messages: readonly ChatMessage[]): ChatMessage[] {
    return messages.filter(({ sender }) => sender === this.me()?.id);
  }

  /**
   * Loads the chat that is open in `place` according to the store. Stops when the chat is closed or the store is
   * cleared.
   */
  private followDetail(place: ChatPlace) {
    return this.facade.getDetails().pipe(
      map((details) => details[place]?.chatId),
      distinctUntilChanged((one, other) => Object.is(one, other)),
      switchMap((chatId) => (chatId === undefined ? EMPTY : this.followChat(place, chatId))),
    );
  }

  private followChat(place: ChatPlace, chatId: number): Observable<Action> {
    const isPage = place === 'page';
    const chat$ = this.reader.watchRecord<never, Action>({
      // New messages cause no reload, because they update the store. `LiveReader` still reloads the chat if messages
      // may have been missed.
      changes$: NEVER,
      read: () => this.readDetail(place, chatId),
      failure: (error) => {
        // The page shows the failure itself. But the popup returns to its list, so a toast has to explain the reason.
        if (isPage) return ChatApiActions.getChatDetailFailure({ error });
        this.toasts.errorUnlessShown(error);
        return ChatPopupActions.enterList();
      },
      suppressErrorToast: true,
    });
    return isPage ? this.failedPageService.watch(chat$) : chat$;
  }

  private readDetail(place: ChatPlace, chatId: number) {
    const app = this.appName();
    // Waits for the user's own record, which may load after the chat if the app was opened at the chat's URL.
    const me$ = this.me$.pipe(first(Boolean));
    // If the list of chats has loaded, the other person's id is already known, and their record is fetched in parallel.
    const listedPeer = this.peerOf(chatId);
    const listedPerson$ = listedPeer ? this.peopleApi.getPerson(app, listedPeer.id) : of(undefined);
    return forkJoin([this.api.getChat(app, chatId), this.api.getMessages(app, chatId), listedPerson$, me$]).pipe(
      switchMap(([chat, messages, person, me]) => {
        const other = otherPeer(chat, me.id);
        if (!other) throw new Error(`Chat ${chatId} has no other participant.`);
        const peer$ = person?.id === other.id ? of(person) : this.peopleApi.getPerson(app, other.id);
        return peer$.pipe(map((peer) => ChatApiActions.getChatDetailSuccess({ place, chatId, chat, messages, peer })));
      }),
    );
  }
}
