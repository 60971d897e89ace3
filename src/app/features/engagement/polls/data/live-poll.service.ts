import { HttpErrorResponse } from '@angular/common/http';
import { inject, Service } from '@angular/core';
import { injectAppName } from '@core/app/current-app-name';
import { AuthenticationSelectors } from '@core/authentication/authentication.selectors';
import { ToastService } from '@core/overlays/notifications/toast.service';
import { Store } from '@ngrx/store';
import { forkJoin, map, of, switchMap, tap, throwError, type Observable } from 'rxjs';
import { currentPollId, visibleQuestionKey, type LivePollData } from './live-poll';
import { LivePollingApiService } from './live-polling-api.service';
import { LivePollingSurveysApiService } from './live-polling-surveys-api.service';
import { PollAnswerQueue } from './poll-answer-queue.service';
import type { LivePollGroup, PollSubmission, ProxyVotes } from './poll.model';

/** Treats an empty response as a failed request, so that it is retried. */
function failIfEmpty<Body extends { id: number }>(body: Body | null): Observable<Body> {
  return body?.id ? of(body) : throwError(() => new HttpErrorResponse({ status: 200, statusText: 'Empty' }));
}

/** Sends the requests for a live poll, both for its own page and for the poll tab of an agenda session. */
@Service()
export class LivePollService {
  private readonly api = inject(LivePollingApiService);
  private readonly answerQueue = inject(PollAnswerQueue);
  private readonly answersApi = inject(LivePollingSurveysApiService);
  private readonly appName = injectAppName();
  private readonly toasts = inject(ToastService);
  private readonly isAuthenticated = inject(Store).selectSignal(AuthenticationSelectors.selectIsAuthenticated);

  load(livePollGroupId: number): Observable<LivePollGroup> {
    return this.api.getLivePollGroup(this.appName(), livePollGroupId).pipe(switchMap(failIfEmpty));
  }

  /** Fails if the live poll has no poll group. */
  loadQuestions(livePollGroup: LivePollGroup): Observable<LivePollData> {
    return this.api.getPollGroup(this.appName(), livePollGroup.pollgroups[0] ?? NaN).pipe(
      switchMap(failIfEmpty),
      map((pollGroup) => ({ pollGroup, questionAtRequest: visibleQuestionKey(livePollGroup) })),
    );
  }

  loadResponseStatus(livePollGroup: LivePollGroup, sessionId: number | null): Observable<LivePollData> {
    const pollId = currentPollId(livePollGroup);
    if (!pollId) return of({ responseStatuses: {} });
    const appName = this.appName();
    // After a 4xx response, the defaults apply: no answer, and one vote.
    const responseStatus$ = forkJoin([
      this.api.getPollResponse(appName, pollId, sessionId),
      this.answersApi.getTotalVoteCount(appName, pollId).pipe(
        map((response) => response?.total_vote_count ?? 1),
        switchMap((votes) => this.haveProxiesVoted(pollId, votes).pipe(map((haveVoted) => ({ votes, haveVoted })))),
      ),
    ]);
    return this.answerQueue.readUpToDate(responseStatus$).pipe(
      map(([pollResponse = null, { votes, haveVoted }]) => ({
        responseStatuses: {
          [pollId]: { pollResponse, allowedNumberOfResponses: votes, hasSubmittedProxyResponses: haveVoted },
        },
      })),
    );
  }

  submitAnswer(submission: PollSubmission): Observable<boolean> {
    return this.answersApi.submitPoll(this.appName(), submission).pipe(
      tap((isFinal) => {
        if (isFinal) this.toasts.success('RESPONSE_SUBMITTED');
      }),
    );
  }

  castProxyVotes({ pollId, responses }: ProxyVotes): Observable<unknown> {
    return this.answersApi
      .submitProxyVotes(this.appName(), pollId, responses)
      .pipe(tap(() => this.toasts.success('SURVEYS_PROXY_SAVE_MESSAGE')));
  }

  private haveProxiesVoted(pollId: number, votes: number): Observable<boolean> {
    if (votes <= 1 || !this.isAuthenticated()) return of(false);
    return this.answersApi.getProxyResponses(this.appName(), pollId).pipe(map((responses) => !!responses?.length));
  }
}
