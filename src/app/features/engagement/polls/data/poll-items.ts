import type { Poll, PollAnswer, PollItem, PollResponse, PollSubmission } from './poll.model';

export function sortByOrder<Item extends { order: number }>(items: readonly Item[]): Item[] {
  return [...items].sort((a, b) => a.order - b.order);
}

export function createPollItem(poll: Poll, responses: readonly PollResponse[]): PollItem {
  return {
    poll,
    choicePollChoices: sortByOrder(poll.choicepoll?.choices ?? []),
    pollResponse: responses.find((response) => response.poll === poll.id),
  };
}

/**
 * Returns the stored answer, if any. An unanswered slider shows the lowest rating, but has no initial value. Otherwise,
 * a late tap on the submit button, meant for the previous question, would submit the lowest rating.
 */
export function createPollInitialValue({ pollResponse }: PollItem): PollAnswer | undefined {
  return pollResponse?.response_obj.response;
}

export function toPollResponse({ pollId, submissionValue }: PollSubmission): PollResponse {
  return { poll: pollId, response_obj: { response: submissionValue } };
}
