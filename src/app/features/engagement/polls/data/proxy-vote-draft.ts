import { Service } from '@angular/core';
import { injectDrafts } from '@core/drafts/drafts';
import { injectAnswerDrafts, proxyRecord } from './poll-drafts';
import type { PollAnswer } from './poll.model';

/** Proxy votes that are not sent yet, by poll. */
@Service()
export class ProxyVoteDraft {
  private readonly answers = injectAnswerDrafts();
  private readonly done = injectDrafts<PollAnswer[]>('proxy-votes');

  /** Nothing while the proxy view is closed. */
  gathered(pollId: number): PollAnswer[] | undefined {
    return this.done.get(pollId);
  }

  /** What is entered in the copy that is being answered. */
  entered(pollId: number): PollAnswer | undefined {
    return this.answers.get(proxyRecord(pollId));
  }

  /** The next copy starts empty. */
  set(pollId: number, answers: PollAnswer[]): void {
    this.answers.delete(proxyRecord(pollId));
    this.done.set(pollId, answers);
  }

  discard(pollId: number): void {
    this.answers.delete(proxyRecord(pollId));
    this.done.delete(pollId);
  }
}
