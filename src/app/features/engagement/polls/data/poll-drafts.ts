import { injectDrafts } from '@core/data/drafts/drafts';
import type { PollAnswer } from './poll.model';

/** The drafts of answers. `answerDraftId` and `proxyDraftId` return their ids. */
export const injectAnswerDrafts = () => injectDrafts<PollAnswer | undefined, string>('polls');

/** The id includes the session, because several sessions may have the same poll. */
export function answerDraftId(pollId: number, sessionId?: number | null): string {
  return sessionId ? `${pollId} in ${sessionId}` : String(pollId);
}

/** Returns the id for proxy votes. Their draft is separate from the draft of the user's own answer. */
export function proxyDraftId(pollId: number): string {
  return `${pollId} by proxy`;
}
