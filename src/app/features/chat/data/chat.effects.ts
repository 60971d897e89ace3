import { inject, Injectable } from '@angular/core';
import { AppCoreActions } from '@core/app-core/app-core.actions';
import { injectAppName } from '@core/app-core/current-app-name';
import { AuthenticationFacadeService } from '@core/authentication/authentication-facade.service';
import { LOGIN_ENDED } from '@core/authentication/login-ended';
import { LoginPromptService } from '@core/authentication/login-prompt.service';
import { ChatPopupToggleActions } from '@core/chat-popup/chat-popup-toggle.actions';
import { readLatest } from '@core/loading/read-latest';
import { toastFailures } from '@core/notifications/toast-failures';
import { openChat } from '@core/people/contact.actions';
import { AblyMessagingService } from '@core/realtime/ably-messaging.service';
import { RealtimeEventTypeEnum } from '@core/realtime/realtime.model';
import { NavigationActions } from '@core/routing/navigation.actions';
import { ROUTE_PATHS } from '@core/routing/route-paths';
import { SoundName, SoundService } from '@core/sound/sound.service';
import { exhaustMapBy } from '@core/streams/exhaust-map-by';
import { PeopleApiService } from '@features/people/data/people-api.service';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { concatLatestFrom } from '@ngrx/operators';
import {
  catchError,
  EMPTY,
  filter,
  finalize,
  forkJoin,
  map,
  mergeMap,
  of,
  share,
  skipWhile,
  switchMap,
  takeUntil,
  tap,
  type Observable,
} from 'rxjs';
import { ChatApiService } from './chat-api.service';
import { ChatFacadeService } from './chat-facade.service';
import { ChatPopupService } from './chat-popup.service';
import { ChatActions, ChatApiActions, ChatListActions, ChatPopupActions } from './chat.actions';
import type { ChatMessage, ChatPeer, ChatRecord } from './chat.model';

/** Keeps the user's chats up to date, and opens one. */
@Injectable()
export class ChatEffects {
  private readonly actions$ = inject(Actions);
  private readonly ably = inject(AblyMessagingService);
  private readonly api = inject(ChatApiService);
  private readonly appName = injectAppName();
  private readonly authentication = inject(AuthenticationFacadeService);
  private readonly facade = inject(ChatFacadeService);
  private readonly loginPrompt = inject(LoginPromptService);
  private readonly peopleApi = inject(PeopleApiService);
  private readonly popup = inject(ChatPopupService);
  private readonly sounds = inject(SoundService);

  private readonly cleared$ = this.actions$.pipe(ofType(ChatActions.clearChat, ...LOGIN_ENDED));
  private readonly chatsOnTheirWay = new Map<number, Observable<ChatRecord>>();

  readonly followAccess$ = createEffect(() =>
    this.actions$.pipe(
      ofType(AppCoreActions.initialiseAppSuccess),
      // Only losing access clears: a chat opened by its address may be waiting for the person to arrive.
      switchMap(() => this.authentication.hasAppAccessAndAuthenticated().pipe(skipWhile((hasAccess) => !hasAccess))),
      map((hasAccess) => (hasAccess ? ChatActions.fetchChats() : ChatActions.clearChat())),
    ),
  );

  readonly retryFailedList$ = createEffect(() =>
    this.actions$.pipe(
      ofType(ChatListActions.enterListPage),
      concatLatestFrom(() => this.facade.getListStatus()),
      filter(([, status]) => status === 'failed'),
      map(() => ChatActions.fetchChats()),
    ),
  );

  readonly fetchChats$ = createEffect(() =>
    readLatest({
      on: [ChatActions.fetchChats],
      until: [ChatActions.clearChat, ...LOGIN_ENDED],
      read: (_, app) => this.api.getChats(app).pipe(map((chats) => ChatApiActions.getChatsSuccess({ chats }))),
      failure: ChatApiActions.getChatsFailure,
    }),
  );

  readonly listenForChatMessages$ = createEffect(() =>
    this.ably.getTopicStream<ChatMessage>('chatmessage').pipe(
      filter(({ action, data }) => action !== RealtimeEventTypeEnum.Delete && !data.inline_chat),
      concatLatestFrom(() => [this.facade.getChats(), this.authentication.hasAppAccessAndAuthenticated()]),
      filter(([, , hasAccess]) => hasAccess),
      mergeMap(([{ data: message }, chats]) =>
        chats.some(({ id }) => id === message.chat)
          ? of(ChatActions.realtimeNewMessage({ message }))
          : this.fetchChatOf(message),
      ),
    ),
  );

  readonly playSoundOnNewRealtimeChatMessage$ = createEffect(
    () =>
      this.actions$.pipe(
        ofType(ChatActions.realtimeNewMessage),
        tap(() => this.sounds.play(SoundName.incomingChat, 0.2)),
      ),
    { dispatch: false },
  );

  readonly createChat$ = createEffect(() =>
    this.actions$.pipe(
      ofType(openChat),
      concatLatestFrom(() => [this.authentication.getAuthenticatedPerson(), this.facade.getChats()]),
      exhaustMapBy(
        ([{ personId }]) => personId,
        ([{ personId }, me, chats]) => {
          if (!me) {
            void this.loginPrompt.showPrompt('CHAT_LOGIN_TO_CHAT');
            return EMPTY;
          }
          const chat = chats.find(({ peers }) => peers.some(({ id }) => id === personId));
          return chat ? of(ChatApiActions.createChatSuccess({ chat })) : this.createChat(personId, me);
        },
      ),
    ),
  );

  readonly navigateToNewChat$ = createEffect(() =>
    this.actions$.pipe(
      ofType(ChatApiActions.createChatSuccess),
      map(({ chat }) => ChatListActions.goToChat({ chatId: chat.id })),
    ),
  );

  readonly navigateToChat$ = createEffect(() =>
    this.actions$.pipe(
      ofType(ChatListActions.goToChat),
      concatLatestFrom(() => this.popup.usePopup()),
      mergeMap(([{ chatId }, usePopup]) =>
        usePopup
          ? [ChatPopupActions.enterDetail({ chatId }), ChatPopupToggleActions.open()]
          : [NavigationActions.goToAppPage({ urlSegments: [ROUTE_PATHS.chat, chatId] })],
      ),
    ),
  );

  readonly toastFailures$ = toastFailures(ChatApiActions.createChatFailure, ChatApiActions.sendMessageFailure);

  /** Messages that come before their chat has arrived share its one request. */
  private fetchChatOf(message: ChatMessage) {
    const chat$ =
      this.chatsOnTheirWay.get(message.chat) ??
      this.api.getChat(this.appName(), message.chat).pipe(
        finalize(() => this.chatsOnTheirWay.delete(message.chat)),
        share(),
      );
    this.chatsOnTheirWay.set(message.chat, chat$);
    return chat$.pipe(
      map((chat) => ChatApiActions.getInlineRealtimeChatSuccess({ chat, message })),
      catchError((error: unknown) => of(ChatApiActions.getInlineRealtimeChatFailure({ error }))),
      takeUntil(this.cleared$),
    );
  }

  private createChat(personId: number, me: ChatPeer) {
    const app = this.appName();
    return forkJoin([this.api.createChat(app, personId, me.id), this.peopleApi.getPerson(app, personId)]).pipe(
      map(([chat, person]) => ChatApiActions.createChatSuccess({ chat: { ...chat, peers: [person, me] } })),
      catchError((error: unknown) => of(ChatApiActions.createChatFailure({ error }))),
      takeUntil(this.cleared$),
    );
  }
}
