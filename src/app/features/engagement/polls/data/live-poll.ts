import type { LoadStatus } from '@core/loading/load-status';
import { createPollItem, toPollResponse } from './poll-items';
import type { LivePollGroup, PollGroup, PollIntermission, PollItem, PollResponse, PollSubmission } from './poll.model';

/** Where the user stands on a question. What could not be found out is absent. */
export interface PollStanding {
  pollResponse?: PollResponse | null;
  /** The user's own vote and the proxy votes together. With 0 the user may not vote. */
  allowedNumberOfResponses?: number;
  hasSubmittedProxyResponses?: boolean;
}

export interface LivePollGroupItem {
  livePollGroup: LivePollGroup;
  pollGroup: PollGroup;
  /** The session that the user's answers belong to. */
  sessionId: number | null;
  /** By poll, as the staff may come back to a question. */
  standings: Partial<Record<number, PollStanding>>;
}

/** What a load or a message has brought. */
export type LivePollData = Partial<LivePollGroupItem>;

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

/** What is not known yet is taken for the usual: no answer so far, and one vote. */
export function currentStanding({ livePollGroup, standings }: LivePollGroupItem): Required<PollStanding> {
  const {
    pollResponse = null,
    allowedNumberOfResponses = 1,
    hasSubmittedProxyResponses = false,
  } = standings[currentPollId(livePollGroup) ?? NaN] ?? {};
  return { pollResponse, allowedNumberOfResponses, hasSubmittedProxyResponses };
}

export function currentPollItem(item: LivePollGroupItem): PollItem | undefined {
  const poll = item.pollGroup.polls.find(({ id }) => id === currentPollId(item.livePollGroup));
  const { pollResponse } = currentStanding(item);
  return poll && createPollItem(poll, pollResponse ? [pollResponse] : []);
}

export function currentIntermission({ livePollGroup, pollGroup }: LivePollGroupItem): PollIntermission | undefined {
  if (livePollGroup.content_type === 'poll') return undefined;
  return pollGroup.intermissions.find(({ id }) => id === livePollGroup.object_id);
}

export function livePollLoaded(state: LivePollState, { standings, ...data }: LivePollData): LivePollState {
  const { livePollGroup, pollGroup, sessionId = null } = { ...state.item, ...data };
  if (!livePollGroup || !pollGroup) return state;
  // A load of the whole poll makes up for missed messages, after which only the question on show is known again.
  const isWhole = !!data.livePollGroup && !!data.pollGroup;
  const current = currentPollId(livePollGroup) ?? NaN;
  const held = state.item?.standings ?? {};
  const item = { livePollGroup, pollGroup, sessionId, standings: isWhole ? { [current]: held[current] } : held };
  const loaded: LivePollState = { ...state, status: 'loaded', item };
  return Object.entries(standings ?? {}).reduce(
    (before, [pollId, standing]) => changeStanding(before, Number(pollId), standing),
    loaded,
  );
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
  return changeStanding(ended, submission.pollId, { pollResponse: toPollResponse(submission) });
}

export function proxyVotesStored(state: LivePollState, { pollId }: { pollId: number }): LivePollState {
  return changeStanding(state, pollId, { hasSubmittedProxyResponses: true });
}

/**
 * What could not be found out stays as it was. Otherwise a lost request could take away votes that the user is just
 * casting.
 */
function changeStanding(state: LivePollState, pollId: number, news: PollStanding = {}): LivePollState {
  if (!state.item) return state;
  const { standings } = state.item;
  const known = Object.fromEntries(Object.entries(news).filter(([, value]) => value !== undefined));
  return {
    ...state,
    item: { ...state.item, standings: { ...standings, [pollId]: { ...standings[pollId], ...known } } },
  };
}
