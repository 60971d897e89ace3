import { inject, Service } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { injectAppName } from '@core/app-core/current-app-name';
import { AuthenticationFacadeService } from '@core/authentication/authentication-facade.service';
import { isRefusal } from '@core/http/http-status';
import { ToastService } from '@core/notifications/toast.service';
import { catchError, forkJoin, map, of, switchMap, tap, throwError, type Observable } from 'rxjs';
import { currentPollId, nameOfShown, type LivePollData } from './live-poll';
import { LivePollingApiService } from './live-polling-api.service';
import { LivePollingSurveysApiService } from './live-polling-surveys-api.service';
import { PollAnswerQueue } from './poll-answer-queue.service';
import type { LivePollGroup, PollSubmission, ProxyVotes } from './poll.model';

/** Taking part in a live poll, be it on its own page or beside a session. */
@Service()
export class LivePollService {
  private readonly api = inject(LivePollingApiService);
  private readonly answers = inject(PollAnswerQueue);
  private readonly answersApi = inject(LivePollingSurveysApiService);
  private readonly appName = injectAppName();
  private readonly toasts = inject(ToastService);
  private readonly isAuthenticated = toSignal(inject(AuthenticationFacadeService).isAuthenticated());

  load(livePollGroupId: number): Observable<LivePollGroup> {
    return this.api.getLivePollGroup(this.appName(), livePollGroupId);
  }

  /** Without a poll group there is no address to ask, and the load fails. */
  loadQuestions(livePollGroup: LivePollGroup): Observable<LivePollData> {
    return this.api
      .getPollGroup(this.appName(), livePollGroup.pollgroups[0] ?? NaN)
      .pipe(map((pollGroup) => ({ pollGroup, searchedFor: nameOfShown(livePollGroup) })));
  }

  loadStanding(livePollGroup: LivePollGroup, sessionId: number | null): Observable<LivePollData> {
    const pollId = currentPollId(livePollGroup);
    if (!pollId) return of({});
    const appName = this.appName();
    const pollResponse$ = this.api.getPollResponse(appName, pollId, sessionId);
    const votes$ = this.answersApi
      .getTotalVoteCount(appName, pollId)
      .pipe(map(({ total_vote_count }) => total_vote_count ?? 1));
    const standing$ = forkJoin([
      ifAllowed(pollResponse$, null),
      ifAllowed(votes$, 1).pipe(
        switchMap((votes) => this.haveProxiesVoted(pollId, votes).pipe(map((haveVoted) => ({ votes, haveVoted })))),
      ),
    ]);
    return this.answers.upToDate(standing$).pipe(
      map(([pollResponse, { votes, haveVoted }]) => ({
        standings: {
          [pollId]: { pollResponse, allowedNumberOfResponses: votes, hasSubmittedProxyResponses: haveVoted },
        },
      })),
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

  private haveProxiesVoted(pollId: number, votes: number): Observable<boolean> {
    if (votes <= 1 || !this.isAuthenticated()) return of(false);
    const responses$ = this.answersApi.getProxyResponses(this.appName(), pollId);
    return ifAllowed(responses$, []).pipe(map((responses) => responses.length > 0));
  }
}

/** Where the server refuses to say where the user stands, that is the usual. */
function ifAllowed<Answer, Usual>(answer$: Observable<Answer>, usual: Usual): Observable<Answer | Usual> {
  return answer$.pipe(catchError((error: unknown) => (isRefusal(error) ? of(usual) : throwError(() => error))));
}
