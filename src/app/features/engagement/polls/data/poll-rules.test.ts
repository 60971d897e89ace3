import { newPoll } from '@testing/polls';
import { expect, it } from 'vitest';
import { choiceCountLabel, compatibleDraft, validAnswer } from './poll-answers';
import { pollContextOf } from './poll-context';
import { createPollItem } from './poll-items';
import type { Poll, PollAnswer } from './poll.model';

it.each([
  [1, 1, 'SURVEYS_BLURB_SELECT_ONE'],
  [2, 2, 'SURVEYS_BLURB_SELECT_SPECIFIC'],
  [1, 4, 'SURVEYS_BLURB_SELECT_FROM_1'],
  [2, null, 'SURVEYS_BLURB_SELECT_UP_TO'],
  [2, 3, 'SURVEYS_BLURB_SELECT_BETWEEN'],
  [0, null, 'SURVEYS_BLURB_SELECT_ANY'],
  [0, 0, 'SURVEYS_BLURB_SELECT_ANY'],
])('for %s to %s choices, shows %s', (min_choices, max_choices, key) => {
  expect(choiceCountLabel({ min_choices, max_choices })).toBe(key);
});

const choices = [7, 8, 9].map((id) => ({ id, order: -id, text: '' }));
const choice = (min_choices: number, max_choices: number | null) =>
  newPoll(1, { poll_type: 'choice', choicepoll: { id: 1, min_choices, max_choices, choices } });
const rating = (rating_style: string, min_rating = 0) =>
  newPoll(1, {
    poll_type: 'rating',
    ratingpoll: { id: 1, min_rating, max_rating: 5, rating_style, min_label: '', max_label: '' },
  });

it.each<[string, Poll, PollAnswer | undefined, PollAnswer | undefined]>([
  ['choices are sent in display order', choice(2, 0), [7, 9, 8], [9, 8, 7]],
  ['too few choices', choice(2, 3), [7], undefined],
  ['too many choices', choice(1, 2), [7, 8, 9], undefined],
  ['a removed choice is ignored', choice(1, 1), [6], undefined],
  ['no choice where none is required', choice(0, null), undefined, []],
  ['a text at the limit', newPoll(1), '0123456789', '0123456789'],
  ['a text over the limit', newPoll(1), '012345678😀', undefined],
  ['an empty text', newPoll(1), '', undefined],
  ['a rating', rating('slider', -5), -1, -1],
  ['no stars', rating('stars'), 0, undefined],
  ['the 0 of a slider', rating('slider'), 0, 0],
])('validates an answer: %s', (_, poll, entered, sent) => {
  expect(validAnswer(createPollItem(poll, []), entered)).toEqual(sent);
});

it.each<[string, Poll, PollAnswer, boolean]>([
  ['a removed choice among others', choice(1, 1), [6, 7], true],
  ['choices for a text poll', newPoll(1), [7], false],
  ['a text for a choice poll', choice(1, 1), 'Trams', false],
  ['a text for a rating poll', rating('stars'), '4', false],
  ['more stars than the maximum', rating('stars'), 6, false],
  ["less than the slider's minimum", rating('slider', 2), 1, false],
  ['one star, as the minimum applies only to sliders', rating('stars', 2), 1, true],
])('checks whether a draft still fits its poll: %s', (_, poll, entered, fits) => {
  expect(compatibleDraft(createPollItem(poll, []), entered)).toEqual(fits ? entered : undefined);
});

it('accepts only digits as the session id in the URL', () => {
  const context = { objectId: 40, contentType: 'session' };
  expect(pollContextOf({ sessionId: '40', contentType: 'session' })).toEqual(context);
  expect(pollContextOf({ sessionId: ['40'], contentType: ['session'] })).toEqual(context);
  expect(pollContextOf({ sessionId: '40&anonymous_id=x' })).toEqual({ objectId: null, contentType: null });
});
