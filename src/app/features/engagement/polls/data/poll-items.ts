import type { Poll, PollAnswer, PollItem, PollResponse, PollSubmission } from './poll.model';

export function inOrder<Item extends { order: number }>(items: readonly Item[]): Item[] {
  return [...items].sort((a, b) => a.order - b.order);
}

export function createPollItem(poll: Poll, responses: readonly PollResponse[]): PollItem {
  return {
    poll,
    choicePollChoices: inOrder(poll.choicepoll?.choices ?? []),
    pollResponse: responses.find((response) => response.poll === poll.id),
  };
}

/** What a poll's form starts from. Live polls start an unanswered rating at the low end; surveys leave it open. */
export function createPollInitialValue(
  { poll, pollResponse }: PollItem,
  useMinRating: boolean,
): PollAnswer | undefined {
  // If the scale begins at 0, the rating starts open. The slider rests there, but nobody has chosen it.
  const lowEnd = (useMinRating && poll.ratingpoll?.min_rating) || undefined;
  return pollResponse?.response_obj.response ?? lowEnd;
}

export function toPollResponse({ pollId, submissionValue }: PollSubmission): PollResponse {
  return { poll: pollId, response_obj: { response: submissionValue } };
}
