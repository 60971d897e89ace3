import { Service } from '@angular/core';
import { WriteQueue, type WriteRules } from '@core/data/writing/write-queue';
import { answerDraftId } from './poll-drafts';
import type { PollAnswer, PollSubmission } from './poll.model';

interface QueuedWrite extends WriteRules {
  queue: WriteQueue;
  key: unknown;
}

/**
 * Every place that shows polls sends its answers through this queue, so that of two answers to a poll, the one given
 * last also arrives last.
 */
@Service()
export class PollAnswerQueue extends WriteQueue {
  /** For the effects that send answers: `write({ on: [submitPoll], ...answerQueue.rules, … })`. */
  readonly rules = {
    queue: this,
    key: ({ submission }: { submission: PollSubmission }) => submission.pollId,
    inTurn: 'if changed',
  } satisfies QueuedWrite;

  /** For proxy votes, which go out beside the user's own answer. */
  readonly proxyRules = {
    queue: this,
    key: ({ pollId }: { pollId: number }) => `proxies ${pollId}`,
  } satisfies QueuedWrite;

  /** For those to surveys. Several sessions may ask the same one, and the answers in one do not replace those in another. */
  readonly surveyRules = {
    ...this.rules,
    key: ({ submission }: { submission: PollSubmission }) => answerDraftId(submission.pollId, submission.objectId),
    mayBeSentAgain: true,
  } satisfies QueuedWrite;

  /** The answers that are on their way, by the name of their draft. The newest is the last, and the one that will count. */
  inFlight(record: string): PollAnswer[] {
    return this.pendingActions
      .operations()
      .flatMap((operation: { submission?: PollSubmission }) => operation.submission ?? [])
      .filter(({ pollId, objectId }) => answerDraftId(pollId, objectId) === record)
      .map(({ submissionValue }) => submissionValue);
  }
}
