import { inject, Service } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { injectAppName } from '@core/app-core/current-app-name';
import { AuthenticationFacadeService } from '@core/authentication/authentication-facade.service';
import { hasStatus } from '@core/http/http-status';
import { ToastService } from '@core/notifications/toast.service';
import { catchError, forkJoin, map, of, switchMap, tap, type Observable } from 'rxjs';
import { currentPollId, type LivePollData } from './live-poll';
import { LivePollingApiService } from './live-polling-api.service';
import { LivePollingSurveysApiService } from './live-polling-surveys-api.service';
import { PollAnswerQueue } from './poll-answer-queue.service';
import type { PollSubmission, ProxyVotes } from './poll.model';

/** Taking part in a live poll, be it on its own page or beside a session. */
@Service()
export class LivePollService {
  private readonly api = inject(LivePollingApiService);
  private readonly answers = inject(PollAnswerQueue);
  private readonly answersApi = inject(LivePollingSurveysApiService);
  private readonly appName = injectAppName();
  private readonly toasts = inject(ToastService);
  private readonly isAuthenticated = toSignal(inject(AuthenticationFacadeService).isAuthenticated());

  /**
   * Reads the live poll, with the user's own answer and votes. For the poll `knownPollId`, these are known already and
   * left out.
   */
  load(livePollGroupId: number, sessionId: number | null, knownPollId?: number | null): Observable<LivePollData> {
    const appName = this.appName();
    return this.api.getLivePollGroup(appName, livePollGroupId).pipe(
      switchMap((livePollGroup) => {
        const pollId = currentPollId(livePollGroup);
        return forkJoin({
          livePollGroup: of(livePollGroup),
          sessionId: of(sessionId),
          // Without a poll group there is no address to ask, and the load fails.
          pollGroup: this.api.getPollGroup(appName, livePollGroup.pollgroups[0] ?? NaN),
          ...(pollId && pollId !== knownPollId ? this.standingOn(appName, pollId, sessionId) : {}),
        });
      }),
    );
  }

  answer(submission: PollSubmission): Observable<unknown> {
    return this.answersApi
      .submitPoll(this.appName(), submission)
      .pipe(tap(() => this.toasts.success('RESPONSE_SUBMITTED')));
  }

  castProxyVotes({ pollId, responses }: ProxyVotes): Observable<unknown> {
    return this.answersApi
      .submitProxyVotes(this.appName(), pollId, responses)
      .pipe(tap(() => this.toasts.success('SURVEYS_PROXY_SAVE_MESSAGE')));
  }

  /** The poll can be shown without any of these, so none of them fails the load. */
  private standingOn(appName: string, pollId: number, sessionId: number | null) {
    const proxyResponses$ = this.isAuthenticated() ? this.answersApi.getProxyResponses(appName, pollId) : of([]);
    return {
      pollResponse: this.answers
        .upToDate(this.api.getPollResponse(appName, pollId, sessionId))
        .pipe(catchError((error: unknown) => of(hasStatus(error, 404) ? null : undefined))),
      allowedNumberOfResponses: this.answersApi.getTotalVoteCount(appName, pollId).pipe(
        map(({ total_vote_count }) => total_vote_count ?? 1),
        catchError(() => of(undefined)),
      ),
      hasSubmittedProxyResponses: proxyResponses$.pipe(
        map((responses) => responses.length > 0),
        catchError(() => of(undefined)),
      ),
    };
  }
}
