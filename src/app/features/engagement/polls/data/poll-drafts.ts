import { injectDrafts } from '@core/drafts/drafts';
import type { PollAnswer } from './poll.model';

/** What was entered and not sent, under the names that follow. */
export const injectAnswerDrafts = () => injectDrafts<PollAnswer | undefined, string>('polls');

/** An answer belongs to its session too, since several sessions may ask the same. */
export function answerRecord(pollId: number, sessionId?: number | null): string {
  return sessionId ? `${pollId} in ${sessionId}` : String(pollId);
}

/** A proxy vote is given on the user's own poll, but is not their own answer. */
export function proxyRecord(pollId: number): string {
  return `${pollId} by proxy`;
}
