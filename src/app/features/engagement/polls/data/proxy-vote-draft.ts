import { Service } from '@angular/core';
import { injectDrafts } from '@core/data/drafts/drafts';
import { injectAnswerDrafts, proxyDraftId } from './poll-drafts';
import type { PollAnswer } from './poll.model';

/** The drafts of proxy votes, by poll. The user answers the poll once for each vote, then sends all votes together. */
@Service()
export class ProxyVoteDraft {
  private readonly currentDrafts = injectAnswerDrafts();
  private readonly completedDrafts = injectDrafts<PollAnswer[]>('proxy-votes');

  /**
   * The answers that the user has already given, one for each earlier proxy vote. `undefined` while the user isn't
   * entering proxy votes.
   */
  completedAnswers(pollId: number): PollAnswer[] | undefined {
    return this.completedDrafts.get(pollId);
  }

  /** The unsent answer in the field for the current proxy vote. */
  currentAnswer(pollId: number): PollAnswer | undefined {
    return this.currentDrafts.get(proxyDraftId(pollId));
  }

  /** Stores the answers so far, and clears the field for the next vote. */
  set(pollId: number, answers: PollAnswer[]): void {
    this.currentDrafts.delete(proxyDraftId(pollId));
    this.completedDrafts.set(pollId, answers);
  }

  discard(pollId: number): void {
    this.currentDrafts.delete(proxyDraftId(pollId));
    this.completedDrafts.delete(pollId);
  }
}
