import { injectDrafts } from '@core/data/drafts/drafts';
import type { PollAnswer } from './poll.model';

/** Answers that were entered and not sent. The functions below name them. */
export const injectAnswerDrafts = () => injectDrafts<PollAnswer | undefined, string>('polls');

/** Several sessions may ask the same poll, so the name of an answer holds its session too. */
export function answerDraftId(pollId: number, sessionId?: number | null): string {
  return sessionId ? `${pollId} in ${sessionId}` : String(pollId);
}

/** Keeps what is entered for a proxy vote apart from the user's own answer to the poll. */
export function proxyDraftId(pollId: number): string {
  return `${pollId} by proxy`;
}
