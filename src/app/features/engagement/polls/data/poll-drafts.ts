import { injectDrafts } from '@core/data/drafts/drafts';
import type { PollAnswer } from './poll.model';

/** The drafts of answers. Get their ids from the functions below. */
export const injectAnswerDrafts = () => injectDrafts<PollAnswer | undefined, string>('polls');

/** Includes the session, since several sessions may have the same poll. */
export function answerDraftId(pollId: number, sessionId?: number | null): string {
  return sessionId ? `${pollId} in ${sessionId}` : String(pollId);
}

/** For a proxy vote, so that it has another draft than the user's own answer. */
export function proxyDraftId(pollId: number): string {
  return `${pollId} by proxy`;
}
