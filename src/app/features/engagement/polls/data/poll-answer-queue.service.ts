import { Service } from '@angular/core';
import { WriteQueue, type WriteRules } from '@core/data/writing/write-queue';
import { answerDraftId } from './poll-drafts';
import type { PollAnswer, PollSubmission } from './poll.model';

interface QueuedWrite extends WriteRules {
  queue: WriteQueue;
  key: unknown;
}

/**
 * Sends the answers to polls from all pages. Answers to the same poll reach the server in the order in which the user
 * gave them.
 */
@Service()
export class PollAnswerQueue extends WriteQueue {
  /** For effects that send answers to live polls: `write({ on: [submitPoll], ...answerQueue.rules, … })`. */
  readonly rules = {
    queue: this,
    key: ({ submission }: { submission: PollSubmission }) => submission.pollId,
    enqueue: 'if changed',
  } satisfies QueuedWrite;

  /**
   * For effects that send proxy votes. The key differs from that of the user's own answer, so both are sent in
   * parallel.
   */
  readonly proxyRules = {
    queue: this,
    key: ({ pollId }: { pollId: number }) => `proxies ${pollId}`,
  } satisfies QueuedWrite;

  /**
   * For effects that send answers to surveys. The key includes the session, because several sessions may have the same
   * survey.
   */
  readonly surveyRules = {
    ...this.rules,
    key: ({ submission }: { submission: PollSubmission }) => answerDraftId(submission.pollId, submission.objectId),
    canResend: true,
  } satisfies QueuedWrite;

  /** The pending answers that belong to a draft, oldest first. The server keeps only the last. */
  inFlight(draftId: string): PollAnswer[] {
    return this.pendingActions
      .operations()
      .flatMap((operation: { submission?: PollSubmission }) => operation.submission ?? [])
      .filter(({ pollId, objectId }) => answerDraftId(pollId, objectId) === draftId)
      .map(({ submissionValue }) => submissionValue);
  }
}
