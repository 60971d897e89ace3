import { Service } from '@angular/core';
import { injectDrafts } from '@core/data/drafts/drafts';
import { injectAnswerDrafts, proxyDraftId } from './poll-drafts';
import type { PollAnswer } from './poll.model';

/** Votes that the user gives for others, by poll, until they are sent. The same question is answered once for each. */
@Service()
export class ProxyVoteDraft {
  private readonly answers = injectAnswerDrafts();
  private readonly done = injectDrafts<PollAnswer[]>('proxy-votes');

  /** The answers so far. `undefined` while the proxy view is closed. */
  gathered(pollId: number): PollAnswer[] | undefined {
    return this.done.get(pollId);
  }

  /** What is entered for the vote that comes next. */
  entered(pollId: number): PollAnswer | undefined {
    return this.answers.get(proxyDraftId(pollId));
  }

  /** Stores the answers so far. The question for the next vote starts empty. */
  set(pollId: number, answers: PollAnswer[]): void {
    this.answers.delete(proxyDraftId(pollId));
    this.done.set(pollId, answers);
  }

  discard(pollId: number): void {
    this.answers.delete(proxyDraftId(pollId));
    this.done.delete(pollId);
  }
}
