import { inject, Injectable } from '@angular/core';
import { AuthenticationSelectors } from '@core/authentication/authentication.selectors';
import { LOGIN_ENDED } from '@core/authentication/login-ended';
import { ToastService } from '@core/notifications/toast.service';
import { AblyMessagingService } from '@core/realtime/ably-messaging.service';
import { AUDIENCE_RELOAD_GAP_MS, coalesceReloads } from '@core/realtime/coalesce-reloads';
import type { TopicMessage } from '@core/realtime/realtime.model';
import { injectAnonymousId } from '@features/engagement/polls/data/anonymous-id';
import { currentIntermission, currentPollItem } from '@features/engagement/polls/data/live-poll';
import { LivePollService } from '@features/engagement/polls/data/live-poll.service';
import { submitAnswers, submitProxyVotes } from '@features/engagement/polls/data/poll-writes';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { Store } from '@ngrx/store';
import { catchError, exhaustMap, filter, map, merge, of, startWith, takeUntil } from 'rxjs';
import { AgendaSessionActions } from '../data/agenda-session.actions';
import { sessionPageFeature } from '../data/session-page.reducer';
import { AgendaSessionPollTabActions, AgendaSessionPollTabApiActions } from './session-poll-tab.actions';
import { sessionPollTabFeature } from './session-poll-tab.reducer';

const TOPICS = ['livepollgroup', 'ratingpoll', 'choicepoll', 'pollintermission', 'pollresponse'];

interface ChangedRecord {
  id?: number;
  person?: number | null;
  anonymous_id?: string | null;
}

/** From the tab's first opening until the session is left, the poll is followed even while another tab is shown. */
@Injectable()
export class AgendaSessionPollTabEffects {
  private readonly actions$ = inject(Actions);
  private readonly anonymousId = injectAnonymousId();
  private readonly livePoll = inject(LivePollService);
  private readonly messaging = inject(AblyMessagingService);
  private readonly store = inject(Store);
  private readonly toasts = inject(ToastService);
  private readonly item = this.store.selectSignal(sessionPollTabFeature.selectItem);
  private readonly person = this.store.selectSignal(AuthenticationSelectors.selectAuthenticatedPerson);
  private readonly session = this.store.selectSignal(sessionPageFeature.selectSession);
  private readonly opened$ = this.actions$.pipe(ofType(AgendaSessionPollTabActions.initialiseComponent));
  private readonly visitEnded$ = this.actions$.pipe(
    ofType(AgendaSessionActions.enterPage, AgendaSessionActions.leavePage, ...LOGIN_ENDED),
  );

  readonly listenForUpdates$ = createEffect(() =>
    this.opened$.pipe(
      exhaustMap(({ livePollGroupId }) =>
        this.messaging.getTopicStream<ChangedRecord>(...TOPICS).pipe(
          filter((message) => this.concernsTab(message, livePollGroupId)),
          map(() => AgendaSessionPollTabActions.realtimeUpdate()),
          takeUntil(this.visitEnded$),
        ),
      ),
    ),
  );

  readonly fetchPollData$ = createEffect(() =>
    this.opened$.pipe(
      exhaustMap(({ livePollGroupId }) => {
        let lastLoadFailed = false;
        return merge(
          this.actions$.pipe(ofType(AgendaSessionPollTabActions.realtimeUpdate)),
          this.opened$.pipe(filter(() => lastLoadFailed)),
        ).pipe(
          startWith(null),
          coalesceReloads(() => {
            lastLoadFailed = false;
            return this.livePoll.load(livePollGroupId, this.session()?.id).pipe(
              map(AgendaSessionPollTabApiActions.getPollDataSuccess),
              catchError((error: unknown) => {
                lastLoadFailed = true;
                // Nobody asked for a reload, and the poll stays on screen.
                if (!this.item()) this.toasts.errorUnlessAnnounced(error);
                return of(AgendaSessionPollTabApiActions.getPollDataFailure({ error }));
              }),
            );
          }, AUDIENCE_RELOAD_GAP_MS),
          takeUntil(this.visitEnded$),
        );
      }),
    ),
  );

  readonly submitPoll$ = createEffect(() =>
    this.actions$.pipe(
      ofType(AgendaSessionPollTabActions.submitPoll),
      submitAnswers(AgendaSessionPollTabApiActions, 'RESPONSE_SUBMITTED'),
    ),
  );

  readonly submitProxyVotes$ = createEffect(() =>
    this.actions$.pipe(
      ofType(AgendaSessionPollTabActions.submitProxyVotes),
      submitProxyVotes(AgendaSessionPollTabApiActions),
    ),
  );

  /** Its own live poll, the item on show, and the user's own answers. */
  private concernsTab({ topic, data }: TopicMessage<ChangedRecord>, livePollGroupId: number): boolean {
    if (topic === 'pollresponse') {
      const author = data.person ?? data.anonymous_id;
      return !!author && author === (this.person()?.id ?? this.anonymousId());
    }
    const item = this.item();
    const poll = item && currentPollItem(item)?.poll;
    const shownIds: Partial<Record<string, number>> = {
      livepollgroup: livePollGroupId,
      choicepoll: poll?.choicepoll?.id,
      ratingpoll: poll?.ratingpoll?.id,
      pollintermission: item ? currentIntermission(item)?.id : undefined,
    };
    return data.id !== undefined && data.id === shownIds[topic];
  }
}
