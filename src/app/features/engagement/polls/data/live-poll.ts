import type { LoadStatus } from '@core/loading/load-status';
import { createPollItem, toPollResponse } from './poll-items';
import type { LivePollGroup, PollGroup, PollIntermission, PollItem, PollResponse, PollSubmission } from './poll.model';

/** A live poll, and where the user stands on its current question. */
export interface LivePollGroupItem {
  livePollGroup: LivePollGroup;
  pollGroup: PollGroup;
  pollResponse: PollResponse | null;
  /** The user's own vote and the proxy votes together. With 0 the user may not vote. */
  allowedNumberOfResponses: number;
  hasSubmittedProxyResponses: boolean;
  /** The session that the user's answer belongs to. */
  sessionId: number | null;
}

/** One load's result. What could not be found out about the user is absent. */
export type LivePollData = Pick<LivePollGroupItem, 'livePollGroup' | 'pollGroup' | 'sessionId'> &
  Partial<LivePollGroupItem>;

/** The state of a screen that shows a live poll. The functions below are its reducer steps. */
export interface LivePollState {
  status: LoadStatus;
  item: LivePollGroupItem | null;
  /** The polls whose answer is on its way. */
  submitting: number[];
}

export const initialLivePollState: LivePollState = {
  status: 'loading',
  item: null,
  submitting: [],
};

export function currentPollId({ content_type, object_id }: LivePollGroup): number | null {
  return content_type === 'pollintermission' ? null : object_id;
}

export function currentPollItem({ livePollGroup, pollGroup, pollResponse }: LivePollGroupItem): PollItem | undefined {
  const poll = pollGroup.polls.find(({ id }) => id === currentPollId(livePollGroup));
  return poll && createPollItem(poll, pollResponse ? [pollResponse] : []);
}

export function currentIntermission({ livePollGroup, pollGroup }: LivePollGroupItem): PollIntermission | undefined {
  if (livePollGroup.content_type === 'poll') return undefined;
  return pollGroup.intermissions.find(({ id }) => id === livePollGroup.object_id);
}

export function livePollLoaded(state: LivePollState, data: LivePollData): LivePollState {
  // What this load could not find out stays as it was. Otherwise a lost request could take away votes that the user is
  // just casting.
  const held = itemShowing(state, currentPollId(data.livePollGroup));
  const {
    livePollGroup,
    pollGroup,
    pollResponse = held?.pollResponse ?? null,
    allowedNumberOfResponses = held?.allowedNumberOfResponses ?? 1,
    hasSubmittedProxyResponses = held?.hasSubmittedProxyResponses ?? false,
    sessionId,
  } = data;
  return {
    ...state,
    status: 'loaded',
    item: { livePollGroup, pollGroup, pollResponse, allowedNumberOfResponses, hasSubmittedProxyResponses, sessionId },
  };
}

interface Answered {
  submission: PollSubmission;
}

export function answerSent(state: LivePollState, { submission }: Answered): LivePollState {
  return { ...state, submitting: [...state.submitting, submission.pollId] };
}

export function answerEnded(state: LivePollState, { submission }: Answered): LivePollState {
  return { ...state, submitting: state.submitting.filter((id) => id !== submission.pollId) };
}

export function answerStored(state: LivePollState, { submission }: Answered): LivePollState {
  const ended = answerEnded(state, { submission });
  // An answer given on an earlier visit may belong to another session.
  if (state.item?.sessionId !== (submission.objectId ?? null)) return ended;
  return changeItem(ended, submission.pollId, { pollResponse: toPollResponse(submission) });
}

export function proxyVotesStored(state: LivePollState, { pollId }: { pollId: number }): LivePollState {
  return changeItem(state, pollId, { hasSubmittedProxyResponses: true });
}

/** Changes nothing if the staff have moved on to another poll while the write was on its way. */
function changeItem(state: LivePollState, pollId: number, changes: Partial<LivePollGroupItem>): LivePollState {
  const item = itemShowing(state, pollId);
  return item ? { ...state, item: { ...item, ...changes } } : state;
}

function itemShowing({ item }: LivePollState, pollId: number | null): LivePollGroupItem | undefined {
  return item && currentPollId(item.livePollGroup) === pollId ? item : undefined;
}
