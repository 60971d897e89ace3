import { pollOf } from '@testing/polls';
import { expect, it } from 'vitest';
import { choiceBlurb, fittingAnswer, validAnswer } from './poll-answers';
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
])('describes %s to %s choices with %s', (min_choices, max_choices, key) => {
  expect(choiceBlurb({ min_choices, max_choices })).toBe(key);
});

const choices = [7, 8, 9].map((id) => ({ id, order: -id, text: '' }));
const choice = (min_choices: number, max_choices: number | null) =>
  pollOf(1, { poll_type: 'choice', choicepoll: { id: 1, min_choices, max_choices, choices } });
const rating = (rating_style: string, min_rating = 0) =>
  pollOf(1, {
    poll_type: 'rating',
    ratingpoll: { id: 1, min_rating, max_rating: 5, rating_style, min_label: '', max_label: '' },
  });

it.each<[string, Poll, PollAnswer | undefined, PollAnswer | undefined]>([
  ['choices go in the order shown', choice(2, 0), [7, 9, 8], [9, 8, 7]],
  ['too few choices', choice(2, 3), [7], undefined],
  ['too many choices', choice(1, 2), [7, 8, 9], undefined],
  ['a removed choice does not count', choice(1, 1), [6], undefined],
  ['no choice where none is needed', choice(0, null), undefined, []],
  ['a text at the limit', pollOf(1), '0123456789', '0123456789'],
  ['a text over the limit', pollOf(1), '012345678😀', undefined],
  ['an empty text', pollOf(1), '', undefined],
  ['a rating', rating('slider', -5), -1, -1],
  ['no stars', rating('stars'), 0, undefined],
  ['the 0 of a slider', rating('slider'), 0, 0],
])('checks an answer: %s', (_, poll, entered, sent) => {
  expect(validAnswer(createPollItem(poll, []), entered)).toEqual(sent);
});

it.each<[string, Poll, PollAnswer, boolean]>([
  ['a choice that is gone, beside others', choice(1, 1), [6, 7], true],
  ['choices where a text is asked', pollOf(1), [7], false],
  ['a text where choices are', choice(1, 1), 'Trams', false],
  ['a text where a rating is', rating('stars'), '4', false],
  ['more stars than there are', rating('stars'), 6, false],
  ['less than the slider reaches', rating('slider', 2), 1, false],
  ['one star, where only sliders start higher', rating('stars', 2), 1, true],
])('tells whether a draft still fits its poll: %s', (_, poll, entered, fits) => {
  expect(fittingAnswer(createPollItem(poll, []), entered)).toEqual(fits ? entered : undefined);
});

it('takes only digits as the session of an address', () => {
  const context = { objectId: 40, contentType: 'session' };
  expect(pollContextOf({ sessionId: '40', contentType: 'session' })).toEqual(context);
  expect(pollContextOf({ sessionId: ['40'], contentType: ['session'] })).toEqual(context);
  expect(pollContextOf({ sessionId: '40&anonymous_id=x' })).toEqual({ objectId: null, contentType: null });
});
