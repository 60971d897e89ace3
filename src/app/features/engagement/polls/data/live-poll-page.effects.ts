import { inject, Injectable } from '@angular/core';
import { write } from '@core/data/writing/write';
import { NavigationActions } from '@core/routing/navigation.actions';
import { RouterSelectors } from '@core/routing/router.selectors';
import { AnalyticsService } from '@core/tracking/analytics/analytics.service';
import { createSideEffect } from '@core/util/store/create-side-effect';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { Store } from '@ngrx/store';
import { map } from 'rxjs';
import { LivePollService } from './live-poll.service';
import { LivepollingApiActions, LivePollPageActions } from './live-polling.actions';
import { livePollingFeature } from './live-polling.reducer';
import { PollAnswerQueue } from './poll-answer-queue.service';
import { pollContextOf } from './poll-context';
import { PollTriggersService } from './poll-triggers.service';
import { readLivePoll } from './read-live-poll';

@Injectable()
export class LivePollPageEffects {
  private readonly actions$ = inject(Actions);
  private readonly analytics = inject(AnalyticsService);
  private readonly answerQueue = inject(PollAnswerQueue);
  private readonly livePoll = inject(LivePollService);
  private readonly triggers = inject(PollTriggersService);
  private readonly queryParams = inject(Store).selectSignal(RouterSelectors.selectQueryParams);

  readonly pageData$ = createEffect(() =>
    readLivePoll({
      on: [LivePollPageActions.enterPage],
      until: [LivePollPageActions.leavePage],
      selectState: livePollingFeature.selectLivePollPage,
      sessionId: () => pollContextOf({ ...this.queryParams() }).objectId,
      createLoadedAction: LivepollingApiActions.getLivepollPageDataSuccess,
      failure: LivepollingApiActions.getLivepollPageDataFailure,
      suppressErrorToast: true,
    }),
  );

  readonly submitPoll$ = createEffect(() =>
    write({
      on: [LivePollPageActions.submitPoll],
      ...this.answerQueue.rules,
      send: ({ submission }) =>
        this.livePoll
          .submitAnswer(submission)
          .pipe(map((isFinal) => LivepollingApiActions.submitPollSuccess({ submission, isFinal }))),
    }),
  );

  readonly handleTriggers$ = createSideEffect([LivepollingApiActions.submitPollSuccess], (answer) =>
    this.triggers.handleAnswer(answer),
  );

  readonly submitProxyVotes$ = createEffect(() =>
    write({
      on: [LivePollPageActions.submitProxyVotes],
      ...this.answerQueue.proxyRules,
      send: ({ pollId, responses }) =>
        this.livePoll
          .castProxyVotes({ pollId, responses })
          .pipe(map(() => LivepollingApiActions.submitProxyVotesSuccess({ pollId }))),
    }),
  );

  readonly pageView$ = createSideEffect([LivePollPageActions.enterPage], ({ livePollGroupId }) =>
    this.analytics.viewPage('live_poll', livePollGroupId),
  );

  readonly backToHome$ = createEffect(() =>
    this.actions$.pipe(
      ofType(LivePollPageActions.backToHome),
      map(() => NavigationActions.goToAppPage({ urlSegments: [] })),
    ),
  );
}
