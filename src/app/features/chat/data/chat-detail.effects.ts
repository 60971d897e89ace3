import { inject, Injectable } from '@angular/core';
import { injectAppName } from '@core/app-core/current-app-name';
import { AuthenticationFacadeService } from '@core/authentication/authentication-facade.service';
import { LOGIN_ENDED } from '@core/authentication/login-ended';
import { coalesceReloads } from '@core/realtime/coalesce-reloads';
import { PeopleApiService } from '@features/people/data/people-api.service';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { concatLatestFrom } from '@ngrx/operators';
import {
  catchError,
  concatMap,
  filter,
  first,
  forkJoin,
  groupBy,
  map,
  mergeMap,
  of,
  startWith,
  switchMap,
  takeUntil,
  type Observable,
} from 'rxjs';
import { ChatApiService } from './chat-api.service';
import { ChatFacadeService } from './chat-facade.service';
import { isUnread, otherPeer } from './chat-rules';
import { ChatActions, ChatApiActions, ChatDetailActions } from './chat.actions';
import type { ChatPlace } from './chat.model';

/** Loads an open chat, keeps it read, and sends to it. */
@Injectable()
export class ChatDetailEffects {
  private readonly actions$ = inject(Actions);
  private readonly api = inject(ChatApiService);
  private readonly appName = injectAppName();
  private readonly facade = inject(ChatFacadeService);
  private readonly peopleApi = inject(PeopleApiService);

  private readonly me$ = inject(AuthenticationFacadeService).getAuthenticatedPerson();
  private readonly cleared$ = this.actions$.pipe(ofType(ChatActions.clearChat, ...LOGIN_ENDED));

  readonly fetchChatDetailData$ = createEffect(() =>
    this.actions$.pipe(
      ofType(ChatDetailActions.enter, ChatDetailActions.leave),
      groupBy(({ place }) => place),
      mergeMap((moves$) =>
        moves$.pipe(switchMap((move) => ('chatId' in move ? this.fetchDetail(move.place, move.chatId) : []))),
      ),
    ),
  );

  readonly markReadOnEnter$ = createEffect(() =>
    this.actions$.pipe(
      ofType(ChatApiActions.getChatDetailSuccess),
      concatLatestFrom(() => [this.facade.getChats(), this.me$]),
      filter(([{ chatId }, chats, me]) =>
        chats.some((chat) => chat.id === chatId && me && (!chat.r_last_message || isUnread(chat, me.id))),
      ),
      map(([{ chatId }]) => ChatDetailActions.markLatestRead({ chatId })),
    ),
  );

  readonly markRealtimeMessageRead$ = createEffect(() =>
    this.actions$.pipe(
      ofType(ChatActions.realtimeNewMessage, ChatApiActions.getInlineRealtimeChatSuccess),
      concatLatestFrom(() => this.facade.getDetails()),
      filter(([{ message }, details]) => Object.values(details).some((detail) => detail?.chatId === message.chat)),
      map(([{ message }]) => ChatDetailActions.markLatestRead({ chatId: message.chat })),
    ),
  );

  readonly markRead$ = createEffect(() =>
    this.actions$.pipe(
      ofType(ChatDetailActions.markLatestRead),
      concatLatestFrom(() => this.me$),
      mergeMap(([{ chatId }, me]) => (me ? [{ chatId, loggedInUserId: me.id }] : [])),
      groupBy(({ chatId }) => chatId),
      mergeMap((reads$) =>
        reads$.pipe(
          coalesceReloads((read) =>
            this.api.markRead(this.appName(), read.chatId).pipe(
              map(() => ChatApiActions.markReadSuccess(read)),
              catchError((error: unknown) => of(ChatApiActions.markReadFailure({ error }))),
            ),
          ),
        ),
      ),
      (effect$) => this.forEachLogin(effect$),
    ),
  );

  /** One queue for each chat. It ends with the login, or what waits in it would go out in the next user's name. */
  readonly sendMessage$ = createEffect(() =>
    this.actions$.pipe(
      ofType(ChatDetailActions.sendMessage),
      groupBy(({ chatId }) => chatId),
      mergeMap((sends$) =>
        sends$.pipe(
          concatMap(({ chatId, text }) =>
            this.api.sendMessage(this.appName(), chatId, text).pipe(
              map((message) => ChatApiActions.sendMessageSuccess({ message })),
              catchError((error: unknown) => of(ChatApiActions.sendMessageFailure({ chatId, text, error }))),
            ),
          ),
        ),
      ),
      (effect$) => this.forEachLogin(effect$),
    ),
  );

  /** Drops whatever is under way when the slice is cleared, and starts again. */
  private forEachLogin<Result>(effect$: Observable<Result>): Observable<Result> {
    return this.cleared$.pipe(
      startWith(null),
      switchMap(() => effect$),
    );
  }

  private fetchDetail(place: ChatPlace, chatId: number) {
    const app = this.appName();
    // On a page that is opened by its address, the chat can arrive before the person does.
    const me$ = this.me$.pipe(first(Boolean));
    return forkJoin([this.api.getChat(app, chatId), this.api.getMessages(app, chatId), me$]).pipe(
      switchMap(([chat, messages, me]) => {
        const other = otherPeer(chat, me.id);
        if (!other) throw new Error(`Chat ${chatId} has no other participant.`);
        return this.peopleApi
          .getPerson(app, other.id)
          .pipe(map((peer) => ChatApiActions.getChatDetailSuccess({ place, chatId, chat, messages, peer })));
      }),
      catchError((error: unknown) => of(ChatApiActions.getChatDetailFailure({ place, error }))),
      takeUntil(this.cleared$),
    );
  }
}
