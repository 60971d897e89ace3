import { inject, Injectable } from '@angular/core';
import { Router } from '@angular/router';
import type { RealtimeMessage } from '@core/api/models/realtime.model';
import { AuthenticationFacadeService } from '@core/authentication/authentication-facade.service';
import { readLatest } from '@core/data/loading/read-latest';
import { readLive } from '@core/data/loading/read-live';
import { parseMessage } from '@core/data/realtime/parse-message';
import { write } from '@core/data/writing/write';
import { NavigationActions } from '@core/routing/navigation.actions';
import { rewriteQuery } from '@core/routing/rewrite-query';
import { ROUTE_PATHS } from '@core/routing/route-paths';
import { AnalyticsService } from '@core/tracking/analytics/analytics.service';
import { createSideEffect } from '@core/util/store/create-side-effect';
import { AGENDA_ANALYTICS_KEYS } from '@features/agenda/data/agenda.model';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { Store, type Action } from '@ngrx/store';
import { EMPTY, filter, map, mergeMap, NEVER, switchMap, take, tap } from 'rxjs';
import { AgendaApiActions, AgendaSessionActions } from '../../data/agenda-session.actions';
import { sessionPageFeature } from '../../data/session-page.reducer';
import { AgendaChatApiService } from './agenda-chat-api.service';
import { AgendaChatService } from './agenda-chat.service';
import { isContiguous, isChatMessage } from './chat-rules';
import { injectSessionChatDrafts } from './session-chat-drafts';
import { AgendaSessionChatTabActions as Chat, AgendaSessionChatTabApiActions as ChatApi } from './session-chat.actions';
import { AgendaChatMessageNameEnum, type SessionChatMessage } from './session-chat.model';
import { sessionChatTabFeature } from './session-chat.reducer';

/** The chat stays connected while the session's page is open, even if another tab is visible. */
@Injectable()
export class AgendaSessionChatTabEffects {
  private readonly actions$ = inject(Actions);
  private readonly analytics = inject(AnalyticsService);
  private readonly api = inject(AgendaChatApiService);
  private readonly authentication = inject(AuthenticationFacadeService);
  private readonly chat = inject(AgendaChatService);
  private readonly drafts = injectSessionChatDrafts();
  private readonly router = inject(Router);
  private readonly session = inject(Store).selectSignal(sessionPageFeature.selectSession);
  private readonly state = inject(Store).selectSignal(sessionChatTabFeature.selectSessionChatTabState);

  readonly logIn$ = createEffect(() =>
    readLatest({
      on: [AgendaApiActions.fetchSessionPageSuccess, AgendaSessionActions.sessionChanged],
      until: [AgendaSessionActions.leavePage],
      read: ({ session }, appName) =>
        this.authentication.isAuthenticated().pipe(
          filter((isAuthenticated) => isAuthenticated && session.chat_enabled),
          filter(() => this.state().connection !== 'connected'),
          take(1),
          switchMap(() => this.api.getChatLogin(appName, session)),
          map((login) => ChatApi.fetchChatLoginSuccess({ login })),
        ),
      failure: ChatApi.fetchChatLoginFailure,
      suppressErrorToast: true,
    }),
  );

  /** Connects to the chat's channel. When the user leaves the page, closes the connection, or stops connecting. */
  readonly connect$ = createEffect(() =>
    readLatest({
      on: [ChatApi.fetchChatLoginSuccess],
      until: [AgendaSessionActions.leavePage],
      read: ({ login }, appName) => {
        const session = this.session();
        if (!session) return EMPTY;
        return this.chat
          .connect(login, this.api.getChatLogin(appName, session).pipe(map(({ token }) => token)))
          .pipe(map(() => Chat.connectToChannelSuccess()));
      },
      failure: Chat.connectToChannelFailure,
      suppressErrorToast: true,
    }),
  );

  readonly listen$ = createEffect(() => this.chat.getMessageStream().pipe(mergeMap((message) => this.read(message))));

  readonly startHistory$ = createEffect(() =>
    this.actions$.pipe(
      ofType(Chat.connectToChannelSuccess, Chat.jumpToLatest),
      map(() => Chat.fetchInitialMessages()),
    ),
  );

  /**
   * Loads the part of the history that the URL's `chatCursor` selects, or else the newest messages. Then removes
   * `chatCursor`, because "Jump To Latest" would otherwise load the same part again.
   */
  readonly fetchInitialMessages$ = createEffect(() =>
    readLive({
      on: [Chat.fetchInitialMessages],
      until: [AgendaSessionActions.leavePage],
      // Messages from the channel contain all data. So the history is reloaded only if messages may have been missed.
      changes: () => NEVER,
      isReadAtStart: true,
      read: (_, appName) => {
        const session = this.session();
        if (!session) return EMPTY;
        const cursor = this.router.routerState.snapshot.root.queryParamMap.get('chatCursor');
        return this.api.getCursorPagination(appName, session, cursor).pipe(
          tap(({ results }) => {
            this.settleDrafts(session.id, results);
            this.forgetCursor();
          }),
          map((paginatedResponse) => ChatApi.fetchInitialMessagesSuccess({ paginatedResponse })),
        );
      },
      reload: (_, appName) => {
        // Reads `messages` before the request, because the response may lack messages that arrive during the request.
        const { messages, previous } = this.state();
        const session = this.session();
        if (previous || !session) return EMPTY;
        return this.api
          .getCursorPagination(appName, session)
          .pipe(
            map((paginatedResponse) =>
              isContiguous(paginatedResponse, messages)
                ? ChatApi.fetchMissedMessagesSuccess({ paginatedResponse })
                : Chat.jumpToLatest(),
            ),
          );
      },
      failure: ChatApi.fetchInitialMessagesFailure,
    }),
  );

  readonly loadNext$ = createEffect(() =>
    readLatest({
      on: [Chat.loadNext],
      until: [AgendaSessionActions.leavePage, Chat.jumpToLatest],
      read: () => this.getPage(this.state().next).pipe(map(ChatApi.fetchNextMessagesSuccess)),
      failure: ChatApi.fetchNextMessagesFailure,
    }),
  );

  readonly loadPrevious$ = createEffect(() =>
    readLatest({
      on: [Chat.loadPrevious],
      until: [AgendaSessionActions.leavePage, Chat.jumpToLatest],
      read: () => this.getPage(this.state().previous).pipe(map(ChatApi.fetchPreviousMessagesSuccess)),
      failure: ChatApi.fetchPreviousMessagesFailure,
    }),
  );

  /** Sends a message, which the server then publishes to all clients, including the sender's. */
  readonly send$ = createEffect(() =>
    write({
      on: [Chat.sendMessage],
      key: ({ session }) => session.id,
      enqueue: true,
      send: ({ session, message }, appName) => {
        this.analytics.clickItem(AGENDA_ANALYTICS_KEYS.sessionChatMessage, session.id);
        const findStored$ = this.api
          .getCursorPagination(appName, session)
          .pipe(map(({ results }) => results.find(({ uuid }) => uuid === message.uuid)));
        const sent = { id: message.uuid, text: message.message, after: 0 };
        return this.drafts
          .deliver(session.id, sent, this.api.archiveMessage(appName, session, message), findStored$)
          .pipe(map(() => ChatApi.archiveMessageSuccess({ uuid: message.uuid })));
      },
      failure: ({ error }, { message: { uuid } }) => ChatApi.archiveMessageFailure({ error, uuid }),
    }),
  );

  readonly settleAnnounced$ = createSideEffect([Chat.newMessage], ({ message }) => {
    const session = this.session();
    if (session) this.settleDrafts(session.id, [message]);
  });

  /**
   * Publishes the deletion from this client, because the server doesn't. This client, too, removes the message only
   * when it receives the published deletion.
   */
  readonly delete$ = createEffect(() =>
    write({
      on: [Chat.deleteMessage],
      key: ({ messageUuid }) => messageUuid,
      send: ({ messageUuid }, appName) => {
        const session = this.session();
        if (!session) return EMPTY;
        return this.chat
          .announce(
            this.api.archiveDeleteMessage(appName, session, messageUuid),
            AgendaChatMessageNameEnum.DeleteMessage,
            { messageUuid },
          )
          .pipe(map(() => ChatApi.deleteMessageSuccess({ messageUuid })));
      },
      failure: ChatApi.deleteMessageFailure,
    }),
  );

  readonly goToPerson$ = createEffect(() =>
    this.actions$.pipe(
      ofType(Chat.clickPerson),
      map(({ personId }) => NavigationActions.goToAppPage({ urlSegments: [ROUTE_PATHS.person, personId] })),
    ),
  );

  private read(channelMessage: RealtimeMessage): Action[] {
    const { id, name } = channelMessage;
    const data = parseMessage(channelMessage) ?? {};
    if (name === AgendaChatMessageNameEnum.DeleteMessage && 'messageUuid' in data) {
      const { messageUuid } = data;
      return messageUuid && typeof messageUuid === 'string' ? [Chat.newMessageDelete({ messageUuid })] : [];
    }
    // While the user reads older messages, new ones are ignored. Scrolling down loads them from the history.
    const isWanted = name === AgendaChatMessageNameEnum.NewMessage && !this.state().previous;
    return isWanted && isChatMessage(data) ? [Chat.newMessage({ message: { ...data, id } })] : [];
  }

  /**
   * Removes the text of failed messages from the field if the server has stored them after all. Their responses may
   * have been missed because the page was closed.
   */
  private settleDrafts(sessionId: number, messages: readonly SessionChatMessage[]): void {
    for (const { id } of this.drafts.failedMessages(sessionId))
      if (messages.some(({ uuid }) => uuid === id)) this.drafts.onStored(sessionId, id);
  }

  private getPage(url: string | null) {
    return url ? this.api.getPage(url).pipe(map((paginatedResponse) => ({ paginatedResponse }))) : EMPTY;
  }

  private forgetCursor(): void {
    const { chatCursor, ...others } = this.router.routerState.snapshot.root.queryParams;
    if (chatCursor !== undefined) rewriteQuery(this.router, others);
  }
}
