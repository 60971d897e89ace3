import { inject, Injectable } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { Router } from '@angular/router';
import { RealtimeEventTypeEnum } from '@core/api/models/realtime.model';
import { AppCoreActions } from '@core/app/app-core.actions';
import { AuthenticationFacadeService } from '@core/authentication/authentication-facade.service';
import { AuthenticationSelectors } from '@core/authentication/authentication.selectors';
import { MissedMessagesService } from '@core/data/loading/missed-messages.service';
import { readEach } from '@core/data/loading/read-latest';
import { readLive } from '@core/data/loading/read-live';
import { AblyMessagingService } from '@core/data/realtime/ably-messaging.service';
import { write } from '@core/data/writing/write';
import { SoundName, SoundService } from '@core/device/sound/sound.service';
import { isFieldFocused } from '@core/interaction/is-keyboard-in-use';
import { LoginPromptService } from '@core/overlays/dialogs/login-prompt.service';
import { openChat } from '@core/people/contact.actions';
import { NavigationActions } from '@core/routing/navigation.actions';
import { ROUTE_PATHS } from '@core/routing/route-paths';
import { createSideEffect } from '@core/util/store/create-side-effect';
import { PeopleApiService } from '@features/people/data/people-api.service';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { concatLatestFrom } from '@ngrx/operators';
import { Store, type Action } from '@ngrx/store';
import {
  EMPTY,
  filter,
  forkJoin,
  map,
  merge,
  mergeMap,
  of,
  skipWhile,
  switchMap,
  take,
  timer,
  type Observable,
} from 'rxjs';
import { ChatApiService } from './chat-api.service';
import { ChatFacadeService } from './chat-facade.service';
import { ChatPopupService } from './chat-popup.service';
import { ChatActions, ChatApiActions, ChatDetailActions, ChatListActions, ChatPopupActions } from './chat.actions';
import type { ChatMessage, ChatPeer, ChatRecord } from './chat.model';
import { chatFeature } from './chat.reducer';

const LIST_TIMEOUT_MS = 3000;

/** Keeps the list of chats up to date, creates chats and opens them. */
@Injectable()
export class ChatEffects {
  private readonly actions$ = inject(Actions);
  private readonly ably = inject(AblyMessagingService);
  private readonly api = inject(ChatApiService);
  private readonly authentication = inject(AuthenticationFacadeService);
  private readonly facade = inject(ChatFacadeService);
  private readonly loginPrompt = inject(LoginPromptService);
  private readonly peopleApi = inject(PeopleApiService);
  private readonly popup = inject(ChatPopupService);
  private readonly router = inject(Router);
  private readonly sounds = inject(SoundService);
  private readonly store = inject(Store);
  private readonly whenListening$ = inject(MissedMessagesService).whenListening$;

  private readonly hasAccess = this.store.selectSignal(AuthenticationSelectors.selectHasAppAccessAndAuthenticated);
  private readonly me = this.store.selectSignal(AuthenticationSelectors.selectAuthenticatedPerson);
  private readonly state = this.store.selectSignal(chatFeature.selectChatState);
  private readonly lastOpenChatAction = toSignal(this.actions$.pipe(ofType(openChat)));

  readonly fetchOrClearChats$ = createEffect(() =>
    this.actions$.pipe(
      ofType(AppCoreActions.initialiseAppSuccess),
      // Clears the chats when the user loses access. Doesn't clear them before the user first gains access, because the
      // app may have been opened at a chat's URL.
      switchMap(() => this.authentication.hasAppAccessAndAuthenticated().pipe(skipWhile((hasAccess) => !hasAccess))),
      switchMap((hasAccess) => (hasAccess ? this.fetchWhenNeeded() : of(ChatActions.clearChat()))),
    ),
  );

  readonly retryFailedList$ = createEffect(() =>
    this.actions$.pipe(
      ofType(ChatListActions.enterListPage),
      filter(() => this.state().status === 'failed'),
      map(() => ChatActions.fetchChats()),
    ),
  );

  readonly fetchChats$ = createEffect(() =>
    readLive({
      on: [ChatActions.fetchChats],
      until: [ChatActions.clearChat],
      // Realtime messages update the list, except for what the user has read on another device. If messages were
      // missed, the list reloads: soon if a chat or the list is visible, and later if only the unread badge is.
      seenIn: () => (this.isChatVisible() ? 'page' : 'badge'),
      read: (_, app) => this.api.getChats(app).pipe(map((chats) => ChatApiActions.getChatsSuccess({ chats }))),
      failure: ChatApiActions.getChatsFailure,
    }),
  );

  readonly listenForChatMessages$ = createEffect(() =>
    this.ably.getTopicStream<ChatMessage>('chatmessage').pipe(
      filter(({ action, data }) => action !== RealtimeEventTypeEnum.Delete && !data.inline_chat),
      filter(() => this.hasAccess()),
      map(({ data: message }) =>
        this.state().chats.some(({ id }) => id === message.chat)
          ? ChatActions.realtimeNewMessage({ message })
          : ChatActions.realtimeNewChat({ message }),
      ),
    ),
  );

  /**
   * Fetches a chat that isn't in the store when a message in it arrives. Further messages in that chat share the
   * request.
   */
  readonly fetchNewChat$ = createEffect(() =>
    readEach({
      on: [ChatActions.realtimeNewChat],
      until: [ChatActions.clearChat],
      key: ({ message }) => message.chat,
      read: ({ message }, app) =>
        this.api
          .getChat(app, message.chat)
          .pipe(map((chat) => ChatApiActions.getInlineRealtimeChatSuccess({ chat, message }))),
      failure: ChatApiActions.getInlineRealtimeChatFailure,
      suppressErrorToast: true,
    }),
  );

  readonly playSoundOnNewRealtimeChatMessage$ = createSideEffect([ChatActions.realtimeNewMessage], () =>
    this.sounds.play(SoundName.incomingChat, 0.2),
  );

  readonly createChat$ = createEffect(() =>
    write({
      on: [openChat],
      key: ({ personId }) => personId,
      send: ({ personId }, app) => {
        const me = this.me();
        if (!me) {
          void this.loginPrompt.showPrompt('CHAT_LOGIN_TO_CHAT');
          return EMPTY;
        }
        // Waits for the list of chats, but three seconds at most. Without the list, an existing chat would be created
        // again.
        const listed$ = this.facade.getListStatus().pipe(filter((status) => status !== 'loading'));
        return merge(listed$, timer(LIST_TIMEOUT_MS)).pipe(
          take(1),
          switchMap(() => {
            const chat = this.state().chats.find(({ peers }) => peers.some(({ id }) => id === personId));
            return chat ? of(chat) : this.createChat(app, personId, me);
          }),
          map((chat) => ChatApiActions.createChatSuccess({ chat })),
        );
      },
      failure: ChatApiActions.createChatFailure,
    }),
  );

  /**
   * Opens the new chat, unless the user has opened another page or chat in the meantime. If chats open in the popup, a
   * change of page doesn't matter.
   */
  readonly navigateToNewChat$ = createEffect(() =>
    this.actions$.pipe(
      ofType(ChatApiActions.createChatSuccess),
      concatLatestFrom(() => this.popup.usePopup()),
      filter(([{ chat }, usePopup]) => {
        const requested = this.lastOpenChatAction();
        const isOnSamePage = location.href === requested?.page && !this.router.currentNavigation();
        // The popup takes the focus, so don't open it while the user is typing.
        return chat.peers.some(({ id }) => id === requested?.personId) && (usePopup ? !isFieldFocused() : isOnSamePage);
      }),
      map(([{ chat }]) => ChatListActions.goToChat({ chatId: chat.id })),
    ),
  );

  readonly navigateToChat$ = createEffect(() =>
    this.actions$.pipe(
      ofType(ChatListActions.goToChat),
      concatLatestFrom(() => this.popup.usePopup()),
      mergeMap(([{ chatId }, usePopup]) =>
        usePopup
          ? [ChatPopupActions.enterDetail({ chatId }), ChatPopupActions.open()]
          : [NavigationActions.goToAppPage({ urlSegments: [ROUTE_PATHS.chat, chatId] })],
      ),
    ),
  );

  private isChatVisible(): boolean {
    return this.state().popup.open || this.router.url.includes(`/${ROUTE_PATHS.chat}`);
  }

  private fetchWhenNeeded(): Observable<Action> {
    const opened$ = this.actions$.pipe(ofType(ChatListActions.enterListPage, ChatDetailActions.enter, openChat));
    return merge(this.whenListening$, opened$).pipe(
      take(1),
      map(() => ChatActions.fetchChats()),
    );
  }

  private createChat(app: string, personId: number, me: ChatPeer): Observable<ChatRecord> {
    const person$ = this.peopleApi.getPerson(app, personId);
    return forkJoin([this.api.createChat(app, personId, me.id), person$]).pipe(
      map(([chat, person]) => ({ ...chat, peers: [person, me] })),
    );
  }
}
