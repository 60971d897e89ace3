import { isDeepEqual } from '@core/util/collections/is-deep-equal';
import type { ChoicePoll, PollAnswer, PollItem } from './poll.model';

type ChoiceLimits = Pick<ChoicePoll, 'min_choices' | 'max_choices'>;

export function isSingleChoice({ min_choices, max_choices }: ChoiceLimits): boolean {
  return min_choices === 1 && max_choices === 1;
}

/** The translation key of the text that says how many choices to select. */
export function choiceCountLabel(limits: ChoiceLimits): string {
  const { min_choices: min, max_choices: max } = limits;
  if (isSingleChoice(limits)) return 'SURVEYS_BLURB_SELECT_ONE';
  if (max && max === min) return 'SURVEYS_BLURB_SELECT_SPECIFIC';
  if (min === 1) return 'SURVEYS_BLURB_SELECT_FROM_1';
  if (max) return 'SURVEYS_BLURB_SELECT_BETWEEN';
  return min > 1 ? 'SURVEYS_BLURB_SELECT_UP_TO' : 'SURVEYS_BLURB_SELECT_ANY';
}

/** Returns the ids of the selected choices in display order, except choices that the organiser has since removed. */
export function chosenIds({ choicePollChoices }: PollItem, answer: PollAnswer | undefined): number[] {
  return Array.isArray(answer) ? choicePollChoices.map(({ id }) => id).filter((id) => answer.includes(id)) : [];
}

/** Returns `false` for an empty string or an empty selection, for example after the user has cleared the field. */
export function isAnswerGiven(answer: PollAnswer | undefined): answer is PollAnswer {
  return typeof answer === 'number' || !!answer?.length;
}

/**
 * Returns the draft, or `undefined` if it no longer fits the poll: the organiser may have changed the poll's type or
 * scale.
 */
export function compatibleDraft({ poll }: PollItem, entered: PollAnswer | undefined): PollAnswer | undefined {
  if (poll.poll_type === 'choice') return Array.isArray(entered) ? entered : undefined;
  if (poll.poll_type === 'text') return typeof entered === 'string' ? entered : undefined;
  if (typeof entered !== 'number' || !poll.ratingpoll) return undefined;
  const { min_rating, max_rating, rating_style } = poll.ratingpoll;
  return entered <= max_rating && (entered >= min_rating || rating_style !== 'slider') ? entered : undefined;
}

/** Returns the answer as it is sent to the server, or `undefined` if the poll doesn't allow this answer. */
export function validAnswer(item: PollItem, answer: PollAnswer | undefined): PollAnswer | undefined {
  const { poll_type, choicepoll, textpoll, ratingpoll } = item.poll;
  if (poll_type === 'choice' && choicepoll) {
    const ids = chosenIds(item, answer);
    const isTooMany = !!choicepoll.max_choices && ids.length > choicepoll.max_choices;
    return ids.length < choicepoll.min_choices || isTooMany ? undefined : ids;
  }
  if (poll_type === 'text' && textpoll) {
    return typeof answer === 'string' && answer && answer.length <= textpoll.character_limit ? answer : undefined;
  }
  // With stars, 0 means that no star is selected. On a slider, 0 may be a valid rating.
  const hasZero = ratingpoll?.rating_style === 'slider';
  return typeof answer === 'number' && (answer !== 0 || hasZero) ? answer : undefined;
}

/**
 * Whether the entered answer still has to be sent. Compares it with the `pending` answer. If no answer is pending,
 * compares it with the stored answer.
 */
export function isUnsent(item: PollItem, entered: PollAnswer | undefined, pending: PollAnswer | undefined): boolean {
  const latest = pending ?? item.pollResponse?.response_obj.response;
  if (!isAnswerGiven(entered) && latest === undefined) return false;
  return !isDeepEqual(validAnswer(item, entered) ?? entered, validAnswer(item, latest) ?? latest);
}
