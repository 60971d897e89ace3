import { inject, Service } from '@angular/core';
import { ApiClient } from '@core/api/http/api-client.service';
import { API_URLS } from '@core/api/http/api-urls';
import { sendOrFind } from '@core/data/writing/send-or-find';
import { isDeepEqual } from '@core/util/collections/is-deep-equal';
import { map, of, tap, type Observable } from 'rxjs';
import { injectAnonymousId } from './anonymous-id';
import { LivePollingApiService } from './live-polling-api.service';
import { PollAnswerQueue } from './poll-answer-queue.service';
import { POLL_API_PATHS } from './poll-api-paths';
import { answerDraftId, injectAnswerDrafts } from './poll-drafts';
import type { PollAnswer, PollResponse, PollSubmission } from './poll.model';
import { ProxyVoteDraft } from './proxy-vote-draft';

/**
 * Sends answers to polls. Also deletes an answer's draft when the answer has been stored, because the user may have
 * left the poll's page in the meantime.
 */
@Service()
export class LivePollingSurveysApiService {
  private readonly api = inject(ApiClient);
  private readonly anonymousId = injectAnonymousId();
  private readonly drafts = injectAnswerDrafts();
  private readonly answerQueue = inject(PollAnswerQueue);
  private readonly pollsApi = inject(LivePollingApiService);
  private readonly proxyDraft = inject(ProxyVoteDraft);

  /** Emits when the answer is stored: `true`, or `false` if the user has already entered another answer. */
  submitPoll(appName: string, submission: PollSubmission): Observable<boolean> {
    const { pollId, objectId, contentType, submissionValue } = submission;
    const submit$ = this.api.post(appName, POLL_API_PATHS.pollSubmit, {
      anonymous_id: this.anonymousId(),
      response: submissionValue,
      poll: pollId,
      object_id: objectId,
      content_type: contentType,
    });
    return sendOrFind(submit$, this.findStored(appName, submission)).pipe(
      map(() => {
        const draftId = answerDraftId(pollId, objectId);
        const laterAnswers = [...this.answerQueue.inFlight(draftId), this.drafts.get(draftId) ?? submissionValue];
        const isFinal = laterAnswers.every((answer) => isDeepEqual(answer, submissionValue));
        if (isFinal) this.drafts.delete(draftId);
        return isFinal;
      }),
    );
  }

  /** `responses` has one entry for each proxy vote: the answer, or `null` if there is none. */
  submitProxyVotes(appName: string, pollId: number, responses: (PollAnswer | null)[]): Observable<unknown> {
    const submit$ = this.api.put(appName, POLL_API_PATHS.proxyPollSubmit, { poll: pollId, responses });
    const findCast$ = this.getProxyResponses(appName, pollId).pipe(map((cast) => !!cast?.length || undefined));
    return sendOrFind(submit$, findCast$).pipe(tap(() => this.proxyDraft.discard(pollId)));
  }

  /** `userId` is the account's id, not the person's id. */
  emailSurveys(appName: string, userId: number): Observable<unknown> {
    return this.api.getFile(appName, API_URLS.emailSurveys(userId));
  }

  getTotalVoteCount(appName: string, pollId: number): Observable<{ total_vote_count?: number | null } | undefined> {
    return this.api.getIfAllowed(appName, POLL_API_PATHS.totalVoteCount(pollId));
  }

  getProxyResponses(appName: string, pollId: number): Observable<unknown[] | undefined> {
    return this.api.getIfAllowed(appName, POLL_API_PATHS.proxyVoteResponses(pollId));
  }

  /**
   * Returns the server's copy of the answer. Can't find an answer that belongs to an object other than a session,
   * because the server has no query for that.
   */
  private findStored(
    appName: string,
    { pollId, objectId, contentType, submissionValue }: PollSubmission,
  ): Observable<PollResponse | undefined> {
    if (objectId && contentType !== 'session') return of(undefined);
    // Also compares the session. If the user isn't logged in, the server returns their last answer to the poll, which
    // may belong to another session.
    const isSubmitted = ({ object_id, response_obj }: PollResponse) =>
      (!objectId || Number(object_id ?? objectId) === objectId) && isDeepEqual(response_obj.response, submissionValue);
    return this.pollsApi
      .getPollResponse(appName, pollId, objectId ?? null)
      .pipe(map((stored) => (stored && isSubmitted(stored) ? stored : undefined)));
  }
}
