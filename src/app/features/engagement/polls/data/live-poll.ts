import type { LoadStatus } from '@core/data/loading/load-status';
import { createPollItem, toPollResponse } from './poll-items';
import type { LivePollGroup, PollGroup, PollIntermission, PollItem, PollResponse, PollSubmission } from './poll.model';

/** The user's earlier answer to a poll, and how many votes they have. */
export interface PollResponseStatus {
  pollResponse: PollResponse | null;
  /** The number of votes: the user's own vote and the proxy votes. 0 if the user may not vote. */
  allowedNumberOfResponses: number;
  hasSubmittedProxyResponses: boolean;
}

export interface LivePollGroupItem {
  livePollGroup: LivePollGroup;
  /** The id of the session that the user's answers belong to. Null outside a session. */
  sessionId: number | null;
  pollGroup?: PollGroup;
  /**
   * The `visibleQuestionKey` at the time when the poll group was requested. If the group lacks the visible question and
   * the key has changed since, the group may be outdated and must be reloaded. If the key is unchanged, the question
   * doesn't exist.
   */
  questionAtRequest?: string;
  /**
   * The last loaded status of each poll. The key is the poll's id. If the staff return to a question, its last status
   * applies until a new status has loaded. Undefined until the first request has ended.
   */
  responseStatuses?: Partial<Record<number, PollResponseStatus>>;
}

/** The fields of a live poll that an HTTP response or a realtime message contains. */
export type LivePollData = Partial<LivePollGroupItem>;

/** The state of a page or tab that shows a live poll. The reducers of the page and the tab use the functions below. */
export interface LivePollState {
  status: LoadStatus;
  item: LivePollGroupItem | null;
}

export const initialLivePollState: LivePollState = {
  status: 'loading',
  item: null,
};

/**
 * Identifies the visible question. The key includes the question's type, because a poll and an intermission may have
 * the same id. It also includes the poll group, because the staff may show a question before they switch to its group.
 */
export function visibleQuestionKey({ pollgroups, content_type, object_id }: LivePollGroup): string {
  return `${pollgroups[0]} ${content_type} ${object_id}`;
}

export function currentPollId({ content_type, object_id }: LivePollGroup): number | null {
  return content_type === 'pollintermission' ? null : object_id;
}

/** Applies until the response status is loaded. */
const DEFAULT_RESPONSE_STATUS: PollResponseStatus = {
  pollResponse: null,
  allowedNumberOfResponses: 1,
  hasSubmittedProxyResponses: false,
};

export function currentResponseStatus({ livePollGroup, responseStatuses }: LivePollGroupItem): PollResponseStatus {
  return responseStatuses?.[currentPollId(livePollGroup) ?? NaN] ?? DEFAULT_RESPONSE_STATUS;
}

export function currentPollItem(item: LivePollGroupItem): PollItem | undefined {
  const poll = item.pollGroup?.polls.find(({ id }) => id === currentPollId(item.livePollGroup));
  const { pollResponse } = currentResponseStatus(item);
  return poll && createPollItem(poll, pollResponse ? [pollResponse] : []);
}

export function currentIntermission({ livePollGroup, pollGroup }: LivePollGroupItem): PollIntermission | undefined {
  if (livePollGroup.content_type === 'poll') return undefined;
  return pollGroup?.intermissions.find(({ id }) => id === livePollGroup.object_id);
}

export function withLoadedLivePoll(state: LivePollState, data: LivePollData): LivePollState {
  const { livePollGroup, sessionId = null, ...others } = { ...state.item, ...data };
  if (!livePollGroup) return state;
  const responseStatuses = data.responseStatuses && { ...state.item?.responseStatuses, ...data.responseStatuses };
  const item = {
    ...others,
    livePollGroup,
    sessionId,
    responseStatuses: responseStatuses ?? state.item?.responseStatuses,
  };
  return { ...state, item, status: item.pollGroup ? statusOf(item) : state.status };
}

/** Returns "loading" if the loaded poll group lacks the visible question, but may be outdated. */
function statusOf(item: LivePollGroupItem): LoadStatus {
  const { livePollGroup, questionAtRequest } = item;
  const isFound = !livePollGroup.object_id || !!(currentPollItem(item) ?? currentIntermission(item));
  return isFound || questionAtRequest === visibleQuestionKey(livePollGroup) ? 'loaded' : 'loading';
}

/**
 * Whether the first question must wait for the response status. Without the status, the question's field would be
 * empty, and a user who has already answered might answer again.
 */
export function awaitsResponseStatus({ status, item }: LivePollState): boolean {
  return status === 'loaded' && !item?.responseStatuses;
}

export function withStoredAnswer(state: LivePollState, { submission }: { submission: PollSubmission }): LivePollState {
  // Ignores an answer that belongs to another session. It may have been sent before the user opened this session.
  if (state.item?.sessionId !== (submission.objectId ?? null)) return state;
  return updateResponseStatus(state, submission.pollId, { pollResponse: toPollResponse(submission) });
}

export function withStoredProxyVotes(state: LivePollState, { pollId }: { pollId: number }): LivePollState {
  return updateResponseStatus(state, pollId, { hasSubmittedProxyResponses: true });
}

function updateResponseStatus(
  state: LivePollState,
  pollId: number,
  changes: Partial<PollResponseStatus>,
): LivePollState {
  const responseStatus = { ...DEFAULT_RESPONSE_STATUS, ...state.item?.responseStatuses?.[pollId], ...changes };
  return withLoadedLivePoll(state, { responseStatuses: { [pollId]: responseStatus } });
}
