import { inject, Injectable } from '@angular/core';
import { AnalyticsOptionsService } from '@core/analytics/analytics-options.service';
import { AnalyticsService } from '@core/analytics/analytics.service';
import { LOGIN_ENDED } from '@core/authentication/login-ended';
import { hasStatus } from '@core/http/http-status';
import { AblyMessagingService } from '@core/realtime/ably-messaging.service';
import { AUDIENCE_RELOAD_GAP_MS, coalesceReloads } from '@core/realtime/coalesce-reloads';
import { NavigationActions } from '@core/routing/navigation.actions';
import { RouterSelectors } from '@core/routing/router.selectors';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { Store } from '@ngrx/store';
import { catchError, EMPTY, map, of, startWith, switchMap, takeUntil, tap } from 'rxjs';
import { LivePollService } from './live-poll.service';
import { LivepollingApiActions, LivePollPageActions } from './live-polling.actions';
import { livePollingFeature } from './live-polling.reducer';
import { pollContextOf } from './poll-context';
import { PollTriggersService } from './poll-triggers.service';
import { submitAnswers, submitProxyVotes } from './poll-writes';

const TOPICS = [
  'pollgroup',
  'livepollgroup',
  'poll',
  'pollintermission',
  'ratingpoll',
  'textpoll',
  'choicepoll',
  'pollresponse',
];

@Injectable()
export class LivePollPageEffects {
  private readonly actions$ = inject(Actions);
  private readonly analytics = inject(AnalyticsService);
  private readonly analyticsOptions = inject(AnalyticsOptionsService);
  private readonly livePoll = inject(LivePollService);
  private readonly messaging = inject(AblyMessagingService);
  private readonly store = inject(Store);
  private readonly triggers = inject(PollTriggersService);
  private readonly page = this.store.selectSignal(livePollingFeature.selectLivePollPage);
  private readonly queryParams = this.store.selectSignal(RouterSelectors.selectQueryParams);

  /** Any message about any poll reloads the page, so a full hall makes a steady stream of them. */
  readonly pageData$ = createEffect(() =>
    this.actions$.pipe(
      ofType(LivePollPageActions.enterPage),
      switchMap(({ livePollGroupId }) =>
        this.messaging.getMessageStream(TOPICS).pipe(
          startWith(null),
          coalesceReloads(() => this.load(livePollGroupId), AUDIENCE_RELOAD_GAP_MS),
          takeUntil(this.actions$.pipe(ofType(LivePollPageActions.leavePage, ...LOGIN_ENDED))),
        ),
      ),
    ),
  );

  readonly submitPoll$ = createEffect(() =>
    this.actions$.pipe(
      ofType(LivePollPageActions.submitPoll),
      submitAnswers(LivepollingApiActions, 'RESPONSE_SUBMITTED'),
    ),
  );

  readonly handleTriggers$ = createEffect(
    () =>
      this.actions$.pipe(
        ofType(LivepollingApiActions.submitPollSuccess),
        tap(({ submission }) => this.triggers.handleAnswer(submission)),
      ),
    { dispatch: false },
  );

  readonly submitProxyVotes$ = createEffect(() =>
    this.actions$.pipe(ofType(LivePollPageActions.submitProxyVotes), submitProxyVotes(LivepollingApiActions)),
  );

  readonly pageView$ = createEffect(
    () =>
      this.actions$.pipe(
        ofType(LivePollPageActions.enterPage),
        tap(({ livePollGroupId }) => this.analytics.emit(this.analyticsOptions.viewPage('live_poll', livePollGroupId))),
      ),
    { dispatch: false },
  );

  readonly backToHome$ = createEffect(() =>
    this.actions$.pipe(
      ofType(LivePollPageActions.backToHome),
      map(() => NavigationActions.goToAppPage({ urlSegments: [] })),
    ),
  );

  private load(livePollGroupId: number) {
    const { objectId } = pollContextOf({ ...this.queryParams() });
    return this.livePoll.load(livePollGroupId, objectId ?? undefined).pipe(
      map(LivepollingApiActions.getLivepollPageDataSuccess),
      catchError((error: unknown) => {
        const isGone = !this.page().item || hasStatus(error, 404);
        if (isGone) return of(LivepollingApiActions.getLivepollPageDataFailure({ error }));
        console.warn('The live poll could not be reloaded.', error);
        return EMPTY;
      }),
    );
  }
}
