import { inject, Injectable } from '@angular/core';
import type { TopicMessage } from '@core/api/models/realtime.model';
import { AblyMessagingService } from '@core/data/realtime/ably-messaging.service';
import { write } from '@core/data/writing/write';
import { currentIntermission, currentPollItem } from '@features/engagement/polls/data/live-poll';
import { LivePollService } from '@features/engagement/polls/data/live-poll.service';
import { injectIsOwnAnswer } from '@features/engagement/polls/data/own-answer';
import { PollAnswerQueue } from '@features/engagement/polls/data/poll-answer-queue.service';
import { readLivePoll } from '@features/engagement/polls/data/read-live-poll';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { Store } from '@ngrx/store';
import { filter, map, switchMap, takeUntil } from 'rxjs';
import { AgendaSessionActions } from '../data/agenda-session.actions';
import { sessionPageFeature } from '../data/session-page.reducer';
import { AgendaSessionPollTabActions, AgendaSessionPollTabApiActions } from './session-poll-tab.actions';
import { sessionPollTabFeature } from './session-poll-tab.reducer';

const TOPICS = ['livepollgroup', 'ratingpoll', 'choicepoll', 'pollintermission', 'pollresponse'];

interface ChangedRecord {
  id?: number;
  /** `poll`, `person` and `anonymous_id` are set only if the record is an answer. */
  poll?: number;
  person?: number | null;
  anonymous_id?: string | null;
}

/**
 * Keeps the poll up to date from the tab's first opening until the user leaves the session, even while another tab is
 * visible.
 */
@Injectable()
export class AgendaSessionPollTabEffects {
  private readonly actions$ = inject(Actions);
  private readonly answerQueue = inject(PollAnswerQueue);
  private readonly isOwnAnswer = injectIsOwnAnswer();
  private readonly livePoll = inject(LivePollService);
  private readonly messaging = inject(AblyMessagingService);
  private readonly store = inject(Store);
  private readonly item = this.store.selectSignal(sessionPollTabFeature.selectItem);
  private readonly session = this.store.selectSignal(sessionPageFeature.selectSession);

  /** Shows a dot on the tab when its content changes. */
  readonly listenForUpdates$ = createEffect(() =>
    this.actions$.pipe(
      ofType(AgendaSessionPollTabActions.initialiseComponent),
      switchMap(({ livePollGroupId }) =>
        this.messaging.getTopicStream<ChangedRecord>(...TOPICS).pipe(
          filter((message) => this.concernsTab(message, livePollGroupId)),
          map(() => AgendaSessionPollTabActions.realtimeUpdate()),
          takeUntil(this.actions$.pipe(ofType(AgendaSessionActions.enterPage, AgendaSessionActions.leavePage))),
        ),
      ),
    ),
  );

  readonly fetchPollData$ = createEffect(() =>
    readLivePoll({
      on: [AgendaSessionPollTabActions.initialiseComponent],
      until: [AgendaSessionActions.enterPage, AgendaSessionActions.leavePage],
      selectState: sessionPollTabFeature.selectSessionPollTabState,
      sessionId: () => this.session()?.id ?? null,
      createLoadedAction: AgendaSessionPollTabApiActions.getPollDataSuccess,
      failure: AgendaSessionPollTabApiActions.getPollDataFailure,
    }),
  );

  readonly submitPoll$ = createEffect(() =>
    write({
      on: [AgendaSessionPollTabActions.submitPoll],
      ...this.answerQueue.rules,
      send: ({ submission }) =>
        this.livePoll
          .submitAnswer(submission)
          .pipe(map(() => AgendaSessionPollTabApiActions.submitPollSuccess({ submission }))),
    }),
  );

  readonly submitProxyVotes$ = createEffect(() =>
    write({
      on: [AgendaSessionPollTabActions.submitProxyVotes],
      ...this.answerQueue.proxyRules,
      send: ({ pollId, responses }) =>
        this.livePoll
          .castProxyVotes({ pollId, responses })
          .pipe(map(() => AgendaSessionPollTabApiActions.submitProxyVotesSuccess({ pollId }))),
    }),
  );

  /** Whether a message is about this tab's live poll, its current item or the user's own answers to it. */
  private concernsTab({ topic, data }: TopicMessage<ChangedRecord>, livePollGroupId: number): boolean {
    const item = this.item();
    // Also checks the answer's poll, because the user's feedback on the session consists of poll answers, too.
    if (topic === 'pollresponse')
      return this.isOwnAnswer(data) && !!item?.pollGroup?.polls.some(({ id }) => id === data.poll);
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
