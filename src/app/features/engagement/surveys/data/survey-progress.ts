import type { PollGroupSummary, PollResponse } from '../../polls/data/poll.model';

export interface SurveyProgress {
  pollGroup: PollGroupSummary;
  /** Polls with an answer. One that was answered in several sessions counts once. */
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

/** The session in which a survey was answered last, if it was in one. Several may ask the same survey. */
export function lastAnsweredSessionId({ polls }: PollGroupSummary, responses: PollResponse[]): number | undefined {
  const last = responses.findLast(({ poll }) => polls.includes(poll));
  return Number(last?.object_id) || undefined;
}

/** The surveys that a person has started. Live polls are not surveys. */
export function personalSurveys(
  pollGroups: PollGroupSummary[],
  responses: PollResponse[],
  personId: number | undefined,
): PollGroupSummary[] {
  const answered = new Set(responses.filter(({ person }) => person === personId).map(({ poll }) => poll));
  return pollGroups.filter(({ livepollgroup, polls }) => !livepollgroup && polls.some((id) => answered.has(id)));
}
