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

/**
 * What a poll's form starts from. A rating starts open, also where its slider rests at the low end. Nobody has chosen that,
 * and a tap meant for the question before would send it.
 */
export function createPollInitialValue({ pollResponse }: PollItem): PollAnswer | undefined {
  return pollResponse?.response_obj.response;
}

export function toPollResponse({ pollId, submissionValue }: PollSubmission): PollResponse {
  return { poll: pollId, response_obj: { response: submissionValue } };
}
