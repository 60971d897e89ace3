import { Service } from '@angular/core';
import { WriteQueue } from '@core/writing/write-queue';
import type { PollSubmission } from './poll.model';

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
  } as const;
}
