import { createPollInitialValue, createPollItem, sortByOrder, toPollResponse } from '../../polls/data/poll-items';
import type {
  Poll,
  PollAnswer,
  PollGroup,
  PollIntermission,
  PollItem,
  PollResponse,
  StoredAnswer,
} from '../../polls/data/poll.model';

export interface SurveyData {
  pollGroupDetail: PollGroup;
  pollResponses: PollResponse[];
  /** The agenda session that the answers belong to. Several agenda sessions may have the same survey. */
  sessionId?: number | null;
}

/**
 * A survey that the user is answering. The current item is tracked by its index, because a poll and an intermission may
 * have the same id.
 */
export interface SurveyRun extends SurveyData {
  /** The index of the current item. Once the survey is complete, this is one more than the last index. */
  currentIndex: number;
}

export const SurveyStepEnum = { Next: 1, Prev: -1 } as const;

export type SurveyStep = (typeof SurveyStepEnum)[keyof typeof SurveyStepEnum];

/** If a poll and an intermission have the same `order`, the poll comes first. */
function itemsOf({ pollGroupDetail: { polls, intermissions } }: SurveyRun): (Poll | PollIntermission)[] {
  return sortByOrder([...polls, ...intermissions]);
}

/**
 * Starts the survey at its first item. But if `run` belongs to the same session, keeps its current item, and only
 * updates the survey and the answers, which may have changed on another device.
 */
export function startSurvey(
  { pollGroupDetail, pollResponses, sessionId }: SurveyData,
  run?: SurveyRun | null,
): SurveyRun {
  const currentIndex = run && run.sessionId === sessionId ? run.currentIndex : 0;
  return { pollGroupDetail, pollResponses, sessionId, currentIndex };
}

export function isSurveyComplete(run: SurveyRun): boolean {
  return run.currentIndex >= itemsOf(run).length;
}

/**
 * Moves to the next or previous item. Does nothing if the survey is complete, or on a step back from the first item.
 */
export function stepSurvey(run: SurveyRun, step: SurveyStep): SurveyRun {
  return isSurveyComplete(run) ? run : { ...run, currentIndex: Math.max(0, run.currentIndex + step) };
}

/** Stores the answer. Continues with the next item, unless the user has since left the poll or changed the answer. */
export function withStoredSurveyAnswer(run: SurveyRun, { submission, isFinal }: StoredAnswer): SurveyRun {
  if ((run.sessionId ?? null) !== (submission.objectId ?? null)) return run;
  const otherResponses = run.pollResponses.filter(({ poll }) => poll !== submission.pollId);
  const stored = { ...run, pollResponses: [...otherResponses, toPollResponse(submission)] };
  const isDone = isFinal && currentStep(run).pollItem?.poll.id === submission.pollId;
  return isDone ? stepSurvey(stored, SurveyStepEnum.Next) : stored;
}

/** The visible item: a poll or an intermission. Neither is set once the survey is complete. */
export interface CurrentStep {
  position: number;
  totalCount: number;
  intermission?: PollIntermission;
  pollItem?: PollItem;
  initialValue?: PollAnswer;
}

export function currentStep(run: SurveyRun): CurrentStep {
  const items = itemsOf(run);
  const item = items[run.currentIndex];
  const progress = { position: run.currentIndex + 1, totalCount: items.length };
  if (!item || !('poll_type' in item)) return { ...progress, intermission: item };

  const pollItem = createPollItem(item, run.pollResponses);
  return { ...progress, pollItem, initialValue: createPollInitialValue(pollItem) };
}

/**
 * If the next item is an intermission or the survey's end, returns the polls since the last intermission, because the
 * user can't go back from there. Otherwise, returns an empty array.
 */
export function pollsUnreachableAfterNext(run: SurveyRun): PollItem[] {
  const items = itemsOf(run);
  const next = items[run.currentIndex + 1];
  if (next && 'poll_type' in next) return [];

  const passed = items.slice(0, run.currentIndex + 1);
  const lastMessage = passed.findLastIndex((item) => !('poll_type' in item));
  return passed
    .slice(lastMessage + 1)
    .filter((item) => 'poll_type' in item)
    .map((poll) => createPollItem(poll, run.pollResponses));
}
