import type { PollGroupSummary, PollResponse } from '../../polls/data/poll.model';

export interface SurveyProgress {
  pollGroup: PollGroupSummary;
  /** The number of answered polls. A poll counts once, even if the user has answered it in several agenda sessions. */
  completed: number;
  total: number;
}

export function withProgress(pollGroups: PollGroupSummary[], responses: PollResponse[]): SurveyProgress[] {
  const answered = new Set(responses.map(({ poll }) => poll));
  return pollGroups.map((pollGroup) => ({
    pollGroup,
    completed: pollGroup.polls.filter((id) => answered.has(id)).length,
    total: pollGroup.polls.length,
  }));
}

/**
 * Returns the id of the agenda session in which the survey was last answered, if any. Several agenda sessions may have
 * the same survey.
 */
export function lastAnsweredSessionId({ polls }: PollGroupSummary, responses: PollResponse[]): number | undefined {
  const lastResponse = responses.findLast(({ poll }) => polls.includes(poll));
  return Number(lastResponse?.object_id) || undefined;
}

/** Returns the surveys that a person has started, excluding live polls. */
export function personalSurveys(
  pollGroups: PollGroupSummary[],
  responses: PollResponse[],
  personId: number | undefined,
): PollGroupSummary[] {
  const answered = new Set(responses.filter(({ person }) => person === personId).map(({ poll }) => poll));
  return pollGroups.filter(({ livepollgroup, polls }) => !livepollgroup && polls.some((id) => answered.has(id)));
}
