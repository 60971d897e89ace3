import type { LoadStatus } from '@core/data/loading/load-status';
import { createPollItem, toPollResponse } from './poll-items';
import type { LivePollGroup, PollGroup, PollIntermission, PollItem, PollResponse, PollSubmission } from './poll.model';

/** Where the user stands on a question. */
export interface PollResponseStatus {
  pollResponse: PollResponse | null;
  /** The user's own vote and the proxy votes together. With 0 the user may not vote. */
  allowedNumberOfResponses: number;
  hasSubmittedProxyResponses: boolean;
}

export interface LivePollGroupItem {
  livePollGroup: LivePollGroup;
  /** The session that the user's answers belong to. */
  sessionId: number | null;
  pollGroup?: PollGroup;
  /** What was on show when the group was asked for. An older answer cannot say that it lacks what is on show now. */
  searchedFor?: string;
  /**
   * By poll, as last known. The staff may come back to a question, and then the server is asked anew. Absent until the
   * server was first asked.
   */
  responseStatuses?: Partial<Record<number, PollResponseStatus>>;
}

/** What a read or a message has brought. */
export type LivePollData = Partial<LivePollGroupItem>;

/** The state of a screen that shows a live poll. The functions below are its reducer steps. */
export interface LivePollState {
  status: LoadStatus;
  item: LivePollGroupItem | null;
}

export const initialLivePollState: LivePollState = {
  status: 'loading',
  item: null,
};

/** A poll and an intermission may have the same id. A question may be put on before the group that holds it. */
export function nameOfShown({ pollgroups, content_type, object_id }: LivePollGroup): string {
  return `${pollgroups[0]} ${content_type} ${object_id}`;
}

export function currentPollId({ content_type, object_id }: LivePollGroup): number | null {
  return content_type === 'pollintermission' ? null : object_id;
}

/** For what is not known yet. */
const USUAL: PollResponseStatus = {
  pollResponse: null,
  allowedNumberOfResponses: 1,
  hasSubmittedProxyResponses: false,
};

export function currentStanding({ livePollGroup, responseStatuses }: LivePollGroupItem): PollResponseStatus {
  return responseStatuses?.[currentPollId(livePollGroup) ?? NaN] ?? USUAL;
}

export function currentPollItem(item: LivePollGroupItem): PollItem | undefined {
  const poll = item.pollGroup?.polls.find(({ id }) => id === currentPollId(item.livePollGroup));
  const { pollResponse } = currentStanding(item);
  return poll && createPollItem(poll, pollResponse ? [pollResponse] : []);
}

export function currentIntermission({ livePollGroup, pollGroup }: LivePollGroupItem): PollIntermission | undefined {
  if (livePollGroup.content_type === 'poll') return undefined;
  return pollGroup?.intermissions.find(({ id }) => id === livePollGroup.object_id);
}

export function livePollLoaded(state: LivePollState, data: LivePollData): LivePollState {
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

/** What the staff have just put on may have to be fetched first. */
function statusOf(item: LivePollGroupItem): LoadStatus {
  const { livePollGroup, searchedFor } = item;
  const isThere = !livePollGroup.object_id || !!(currentPollItem(item) ?? currentIntermission(item));
  return isThere || searchedFor === nameOfShown(livePollGroup) ? 'loaded' : 'loading';
}

/**
 * As the page opens, its question waits until it is known what the user has answered before. An empty field would have
 * them answer again.
 */
export function awaitsStanding({ status, item }: LivePollState): boolean {
  return status === 'loaded' && !item?.responseStatuses;
}

export function answerStored(state: LivePollState, { submission }: { submission: PollSubmission }): LivePollState {
  // An answer given on an earlier visit may belong to another session.
  if (state.item?.sessionId !== (submission.objectId ?? null)) return state;
  return changeStanding(state, submission.pollId, { pollResponse: toPollResponse(submission) });
}

export function proxyVotesStored(state: LivePollState, { pollId }: { pollId: number }): LivePollState {
  return changeStanding(state, pollId, { hasSubmittedProxyResponses: true });
}

function changeStanding(state: LivePollState, pollId: number, news: Partial<PollResponseStatus>): LivePollState {
  const standing = { ...USUAL, ...state.item?.responseStatuses?.[pollId], ...news };
  return livePollLoaded(state, { responseStatuses: { [pollId]: standing } });
}
