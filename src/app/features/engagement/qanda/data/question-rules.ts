import { QandaModel } from '@core/api/models/api-models';
import { RealtimeEventTypeEnum, type TopicMessage } from '@core/api/models/realtime.model';
import { hasMorePages, changeRows, withAddedRow, type PageWindow } from '@core/data/paging/page-window';
import type { Participant, QandaQuestion, QandaQuestionBundle, QandaSession, QandaVote } from './qanda.model';

/** A logged-in user is identified only by their person's id, and a visitor by the device's token. */
function isParticipant({ personId, anonymousToken }: Participant, person: number | null, token: string | null) {
  return personId === undefined ? !!token && token === anonymousToken : person === personId;
}

export function isOwnQuestion(question: QandaQuestion, participant: Participant): boolean {
  return isParticipant(participant, question.asked_by, question.anonymous_id);
}

export function hasVoted(
  { id }: Pick<QandaQuestion, 'id'>,
  votes: readonly QandaVote[],
  participant: Participant,
): boolean {
  return votes.some((vote) => vote.question === id && isParticipant(participant, vote.person, vote.anonymous_id));
}

/** Archived questions are hidden. In a moderated Q&A, only the author sees a question that isn't approved. */
export function isQuestionVisible(
  { archived, is_visible }: QandaQuestion,
  { is_moderated }: Pick<QandaSession, 'is_moderated'>,
  isOwn: boolean,
): boolean {
  return !archived && (!is_moderated || is_visible || isOwn);
}

/** Returns the loaded questions that the Q&A page lists, in the server's order. */
export function listedQuestions(
  qanda: QandaSession,
  questions: readonly QandaQuestion[],
  votes: readonly QandaVote[],
  participant: Participant,
): QandaQuestionBundle[] {
  if (!qanda.display_on_mobile) return [];
  return questions
    .filter((question) => question.qanda === qanda.id && !question.answered)
    .filter((question) => isQuestionVisible(question, qanda, isOwnQuestion(question, participant)))
    .map((question) => ({
      question,
      isUsersQuestion: isOwnQuestion(question, participant),
      userHasVoted: hasVoted(question, votes, participant),
    }));
}

/**
 * Counts the participant's own questions, including archived and answered ones, but only if they are loaded. The result
 * may therefore be `false` even if the limit is reached. The server then rejects the next question.
 */
export function isQuestionLimitReached(
  { id, questions_limit: limit }: QandaSession,
  questions: readonly QandaQuestion[],
  participant: Participant,
): boolean {
  const ownQuestions = questions.filter((question) => question.qanda === id && isOwnQuestion(question, participant));
  return !!limit && ownQuestions.length >= limit;
}

/** Whether the question with the most votes comes first on the Q&A's own page. Otherwise, the newest question does. */
export function isSortedByVotes(qanda?: Pick<QandaSession, 'display_order'>): boolean {
  return qanda?.display_order === QandaModel.DisplayOrderEnum.Votes;
}

/** A realtime message about a question. */
export type QuestionMessage = Pick<TopicMessage<QandaQuestion>, 'action' | 'data'>;

/**
 * Updates or removes the message's question. Adds a new question on top if it is the newest, unless the list is sorted
 * by votes.
 */
export function applyQuestionMessage(
  window: PageWindow<QandaQuestion>,
  { action, data }: QuestionMessage,
  sortedByVotes: boolean,
): PageWindow<QandaQuestion> {
  if (action === RealtimeEventTypeEnum.Delete)
    return changeRows(window, (questions) => questions.filter(({ id }) => id !== data.id));
  if (window.pages.some(({ results }) => results.some(({ id }) => id === data.id)))
    return changeRows(window, (questions) => questions.map((old) => (old.id === data.id ? { ...old, ...data } : old)));
  if (sortedByVotes || !data.is_visible || hasMorePages(window, 'top')) return window;
  const newest = window.pages[0]?.results[0];
  return !newest || Date.parse(data.created) >= Date.parse(newest.created) ? withAddedRow(window, data) : window;
}

/**
 * For a list with the newest question on top: whether it is up to date after `applyQuestionMessage`. If not, it must be
 * reloaded. That is only necessary for a question that was approved late, which may be missing from the middle of the
 * list. Votes don't change this order, and scrolling loads the questions beyond the loaded pages.
 */
export function isPositionKnown({ action, data }: QuestionMessage, window: PageWindow<QandaQuestion>): boolean {
  const questions = window.pages.flatMap(({ results }) => results);
  const age = (question?: QandaQuestion) => -Date.parse(question?.created ?? '');
  return (
    action === RealtimeEventTypeEnum.Delete ||
    questions.some(({ id }) => id === data.id) ||
    (hasMorePages(window, 'top') && age(data) < age(questions[0])) ||
    (hasMorePages(window, 'bottom') && age(data) > age(questions.at(-1)))
  );
}

/**
 * Whether the message may change the order, in which case the list must be reloaded. When a question is updated, only
 * its votes change the order.
 */
export function mayChangeOrder(
  { action, data: question }: QuestionMessage,
  questions: readonly QandaQuestion[],
  participant: Participant,
  isModerated = false,
): boolean {
  // Ignores the user's own new question, after which the list is reloaded anyway. In a moderated Q&A, also ignores
  // other people's new questions, because they are hidden until they are approved.
  if (action === RealtimeEventTypeEnum.Create)
    return !isOwnQuestion(question, participant) && !(isModerated && !question.is_visible);
  const previousVersion = questions.find(({ id }) => id === question.id);
  return action === RealtimeEventTypeEnum.Delete
    ? !!previousVersion
    : previousVersion?.num_votes !== question.num_votes;
}
