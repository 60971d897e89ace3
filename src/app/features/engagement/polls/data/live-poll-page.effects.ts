import { inject, Injectable } from '@angular/core';
import { AnalyticsService } from '@core/analytics/analytics.service';
import { FailedReads } from '@core/loading/failed-reads.service';
import { readLive } from '@core/loading/read-live';
import { AblyMessagingService } from '@core/realtime/ably-messaging.service';
import { NavigationActions } from '@core/routing/navigation.actions';
import { RouterSelectors } from '@core/routing/router.selectors';
import { doOn } from '@core/store/do-on';
import { write } from '@core/writing/write';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { Store } from '@ngrx/store';
import { BehaviorSubject, EMPTY, filter, map, merge, switchMap, tap } from 'rxjs';
import { currentPollId } from './live-poll';
import { LivePollService } from './live-poll.service';
import { LivepollingApiActions, LivePollPageActions } from './live-polling.actions';
import { injectIsOwnAnswer } from './own-answer';
import { PollAnswerQueue } from './poll-answer-queue.service';
import { pollContextOf } from './poll-context';
import { PollTriggersService } from './poll-triggers.service';

const TOPICS = ['pollgroup', 'livepollgroup', 'poll', 'pollintermission', 'ratingpoll', 'textpoll', 'choicepoll'];

@Injectable()
export class LivePollPageEffects {
  private readonly actions$ = inject(Actions);
  private readonly analytics = inject(AnalyticsService);
  private readonly answerQueue = inject(PollAnswerQueue);
  private readonly failedReads = inject(FailedReads);
  private readonly isOwnAnswer = injectIsOwnAnswer();
  private readonly livePoll = inject(LivePollService);
  private readonly messaging = inject(AblyMessagingService);
  private readonly triggers = inject(PollTriggersService);
  private readonly queryParams = inject(Store).selectSignal(RouterSelectors.selectQueryParams);
  /**
   * The poll for which the last load has found out all about the user: their answer, how many votes they have, and
   * whether they have cast proxy votes.
   */
  private knownPollId?: number | null;
  /**
   * How many loads in a row have missed some of that. The poll is shown all the same, and loaded again after a while.
   */
  private readonly lostStanding = new BehaviorSubject(0);

  /**
   * Loads the page again after any message about polls, whatever it holds. Only the answers of others do not count, as a
   * full hall sends them without pause.
   */
  readonly pageData$ = createEffect(() =>
    readLive({
      on: [LivePollPageActions.enterPage],
      until: [LivePollPageActions.leavePage],
      changes: () =>
        merge(
          this.messaging.getMessageStream(TOPICS),
          this.messaging.getTopicStream<object>('pollresponse').pipe(filter(({ data }) => this.isOwnAnswer(data))),
          this.lostStanding.pipe(
            switchMap((failures) => (failures > 0 ? this.failedReads.nextTry(undefined, failures) : EMPTY)),
          ),
        ),
      read: ({ livePollGroupId }) => this.load(livePollGroupId),
      reload: ({ livePollGroupId }, _, changes, isJustRead) =>
        this.load(livePollGroupId, isJustRead && changes.length === 0 ? this.knownPollId : undefined),
      failure: LivepollingApiActions.getLivepollPageDataFailure,
      quiet: true,
    }),
  );

  readonly submitPoll$ = createEffect(() =>
    write({
      on: [LivePollPageActions.submitPoll],
      ...this.answerQueue.rules,
      send: ({ submission }) =>
        this.livePoll.answer(submission).pipe(map(() => LivepollingApiActions.submitPollSuccess({ submission }))),
      failure: ({ error }, { submission }) => LivepollingApiActions.submitPollFailure({ submission, error }),
    }),
  );

  readonly handleTriggers$ = doOn([LivepollingApiActions.submitPollSuccess], ({ submission }) =>
    this.triggers.handleAnswer(submission),
  );

  readonly submitProxyVotes$ = createEffect(() =>
    write({
      on: [LivePollPageActions.submitProxyVotes],
      key: ({ pollId }) => pollId,
      send: ({ pollId, responses }) =>
        this.livePoll
          .castProxyVotes({ pollId, responses })
          .pipe(map(() => LivepollingApiActions.submitProxyVotesSuccess({ pollId }))),
    }),
  );

  readonly pageView$ = doOn([LivePollPageActions.enterPage], ({ livePollGroupId }) =>
    this.analytics.viewPage('live_poll', livePollGroupId),
  );

  readonly backToHome$ = createEffect(() =>
    this.actions$.pipe(
      ofType(LivePollPageActions.backToHome),
      map(() => NavigationActions.goToAppPage({ urlSegments: [] })),
    ),
  );

  private load(livePollGroupId: number, knownPollId?: number | null) {
    const sessionId = pollContextOf({ ...this.queryParams() }).objectId;
    return this.livePoll.load(livePollGroupId, sessionId, knownPollId).pipe(
      tap((data) => {
        const standing = [data.pollResponse, data.allowedNumberOfResponses, data.hasSubmittedProxyResponses];
        const pollId = currentPollId(data.livePollGroup);
        const isLost = !!pollId && pollId !== knownPollId && standing.includes(undefined);
        this.lostStanding.next(isLost ? this.lostStanding.value + 1 : 0);
        this.knownPollId = standing.includes(undefined) ? undefined : pollId;
      }),
      map(LivepollingApiActions.getLivepollPageDataSuccess),
    );
  }
}
