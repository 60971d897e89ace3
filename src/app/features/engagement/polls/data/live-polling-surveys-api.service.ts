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

/** Sends answers to polls. It also deletes the draft of what the server has taken, as the page may be gone by then. */
@Service()
export class LivePollingSurveysApiService {
  private readonly api = inject(ApiClient);
  private readonly anonymousId = injectAnonymousId();
  private readonly drafts = injectAnswerDrafts();
  private readonly answers = inject(PollAnswerQueue);
  private readonly pollsApi = inject(LivePollingApiService);
  private readonly proxyDraft = inject(ProxyVoteDraft);

  /** Emits whether it is still the user's answer. If they have entered another since, that one has yet to be stored. */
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
        const record = answerDraftId(pollId, objectId);
        const newer = [...this.answers.inFlight(record), this.drafts.get(record) ?? submissionValue];
        const isFinal = newer.every((answer) => isDeepEqual(answer, submissionValue));
        if (isFinal) this.drafts.delete(record);
        return isFinal;
      }),
    );
  }

  /** Takes one answer for each proxy vote, null where none was given. */
  submitProxyVotes(appName: string, pollId: number, responses: (PollAnswer | null)[]): Observable<unknown> {
    const submit$ = this.api.put(appName, POLL_API_PATHS.proxyPollSubmit, { poll: pollId, responses });
    const findCast$ = this.getProxyResponses(appName, pollId).pipe(map((cast) => !!cast?.length || undefined));
    return sendOrFind(submit$, findCast$).pipe(tap(() => this.proxyDraft.discard(pollId)));
  }

  /** Takes the account's id, not the person's. */
  emailSurveys(appName: string, userId: number): Observable<unknown> {
    return this.api.getFile(appName, API_URLS.emailSurveys(userId));
  }

  getTotalVoteCount(appName: string, pollId: number): Observable<{ total_vote_count?: number | null } | undefined> {
    return this.api.getIfAllowed(appName, POLL_API_PATHS.totalVoteCount(pollId));
  }

  getProxyResponses(appName: string, pollId: number): Observable<unknown[] | undefined> {
    return this.api.getIfAllowed(appName, POLL_API_PATHS.proxyVoteResponses(pollId));
  }

  /** The server can be asked for an answer alone and for one in a session, but not for one in another object. */
  private findStored(
    appName: string,
    { pollId, objectId, contentType, submissionValue }: PollSubmission,
  ): Observable<PollResponse | undefined> {
    if (objectId && contentType !== 'session') return of(undefined);
    // A visitor gets their last answer to the poll, which may be that of another session.
    const isThis = ({ object_id, response_obj }: PollResponse) =>
      (!objectId || Number(object_id ?? objectId) === objectId) && isDeepEqual(response_obj.response, submissionValue);
    return this.pollsApi
      .getPollResponse(appName, pollId, objectId ?? null)
      .pipe(map((stored) => (stored && isThis(stored) ? stored : undefined)));
  }
}
