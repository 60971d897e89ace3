import { QandaModel } from '@core/models/api-models';
import { RealtimeEventTypeEnum, type TopicMessage } from '@core/realtime/realtime.model';
import type { Participant, QandaQuestion, QandaQuestionBundle, QandaSession, QandaVote } from './qanda.model';

/** A logged-in user is known by their person only, and a visitor by the device's token. */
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

/** Nobody sees what the organisers have taken off the board, and only its asker what still waits for their approval. */
export function isToBeSeen(
  { archived, is_visible }: QandaQuestion,
  { is_moderated }: Pick<QandaSession, 'is_moderated'>,
  isOwn: boolean,
): boolean {
  return !archived && (!is_moderated || is_visible || isOwn);
}

/** What the Q&A page lists of the held questions, in the server's order. */
export function listedQuestions(
  qanda: QandaSession,
  questions: readonly QandaQuestion[],
  votes: readonly QandaVote[],
  participant: Participant,
): QandaQuestionBundle[] {
  if (!qanda.display_on_mobile) return [];
  return questions
    .filter((question) => question.qanda === qanda.id && !question.answered)
    .filter((question) => isToBeSeen(question, qanda, isOwnQuestion(question, participant)))
    .map((question) => ({
      question,
      isUsersQuestion: isOwnQuestion(question, participant),
      userHasVoted: hasVoted(question, votes, participant),
    }));
}

/** Counts only questions that are held, listed or not. If the user has asked more, the server refuses the next one. */
export function isQuestionLimitReached(
  { id, questions_limit: limit }: QandaSession,
  questions: readonly QandaQuestion[],
  participant: Participant,
): boolean {
  const own = questions.filter((question) => question.qanda === id && isOwnQuestion(question, participant));
  return !!limit && own.length >= limit;
}

/** Whether the most votes come first on the Q&A's own page. Otherwise, the newest question does. */
export function isByVotes({ display_order }: Pick<QandaSession, 'display_order'>): boolean {
  return display_order === QandaModel.DisplayOrderEnum.Votes;
}

export function mostVotesFirst(a: QandaQuestion, b: QandaQuestion): number {
  return b.num_votes - a.num_votes || Date.parse(a.created) - Date.parse(b.created);
}

/**
 * Whether a changed question has only got more votes. Then its message tells all that is new. With as many as before,
 * it may have been hidden and shown again while the pages were being read.
 */
function isVote(question: QandaQuestion, held?: QandaQuestion): boolean {
  if (!held || question.num_votes <= held.num_votes) return false;
  const fields = Object.entries({ ...held, num_votes: question.num_votes });
  return fields.every(([field, value]) => question[field as keyof QandaQuestion] === value);
}

export function callsForRefresh(
  { action, data: question }: Pick<TopicMessage<QandaQuestion>, 'action' | 'data'>,
  held: readonly QandaQuestion[],
  participant: Participant,
  isModerated = false,
): boolean {
  // After the user's own question, the list is read again anyway. And nobody sees another's before it is approved.
  if (action === RealtimeEventTypeEnum.Create)
    return !isOwnQuestion(question, participant) && !(isModerated && !question.is_visible);
  const old = held.find(({ id }) => id === question.id);
  return action === RealtimeEventTypeEnum.Delete ? !!old : !isVote(question, old);
}
