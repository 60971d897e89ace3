import { inject, Service } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { injectAppName } from '@core/app-core/current-app-name';
import { AuthenticationFacadeService } from '@core/authentication/authentication-facade.service';
import { hasStatus } from '@core/http/http-status';
import { ToastService } from '@core/notifications/toast.service';
import { catchError, forkJoin, map, of, switchMap, tap, type Observable } from 'rxjs';
import { currentPollId, type LivePollGroupItem, type PollStanding } from './live-poll';
import { LivePollingApiService } from './live-polling-api.service';
import { LivePollingSurveysApiService } from './live-polling-surveys-api.service';
import { PollAnswerQueue } from './poll-answer-queue.service';
import type { LivePollGroup, PollGroup, PollSubmission, ProxyVotes } from './poll.model';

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
  load(livePollGroupId: number, sessionId: number | null, knownPollId?: number | null): Observable<LivePollGroupItem> {
    return this.api.getLivePollGroup(this.appName(), livePollGroupId).pipe(
      switchMap((livePollGroup) => {
        const pollId = currentPollId(livePollGroup);
        return forkJoin({
          livePollGroup: of(livePollGroup),
          sessionId: of(sessionId),
          pollGroup: this.loadQuestions(livePollGroup),
          standings:
            pollId && pollId !== knownPollId
              ? this.loadStanding(pollId, sessionId).pipe(map((standing) => ({ [pollId]: standing })))
              : of({}),
        });
      }),
    );
  }

  /** Without a poll group there is no address to ask, and the load fails. */
  loadQuestions({ pollgroups }: LivePollGroup): Observable<PollGroup> {
    return this.api.getPollGroup(this.appName(), pollgroups[0] ?? NaN);
  }

  /** The poll can be shown without any of this, so no part of it fails the load. */
  loadStanding(pollId: number, sessionId: number | null): Observable<PollStanding> {
    const appName = this.appName();
    const pollResponse$ = this.answers
      .upToDate(this.api.getPollResponse(appName, pollId, sessionId))
      .pipe(catchError((error: unknown) => of(hasStatus(error, 404) ? null : undefined)));
    const votes$ = this.answersApi.getTotalVoteCount(appName, pollId).pipe(
      switchMap(({ total_vote_count: votes }) =>
        this.haveProxiesVoted(pollId, votes ?? 1).pipe(
          map((hasSubmittedProxyResponses) => ({ allowedNumberOfResponses: votes ?? 1, hasSubmittedProxyResponses })),
        ),
      ),
      catchError(() => of({})),
    );
    return forkJoin([pollResponse$, votes$]).pipe(map(([pollResponse, votes]) => ({ pollResponse, ...votes })));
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

  private haveProxiesVoted(pollId: number, votes: number): Observable<boolean | undefined> {
    if (votes <= 1 || !this.isAuthenticated()) return of(false);
    return this.answersApi.getProxyResponses(this.appName(), pollId).pipe(
      map((responses) => responses.length > 0),
      catchError(() => of(undefined)),
    );
  }
}
