import { newPollGroup, newPoll } from '@testing/polls';
import { expect, it } from 'vitest';
import { personalSurveys, withProgress } from './survey-progress';
import {
  currentStep,
  isSurveyComplete,
  pollsUnreachableAfterNext,
  startSurvey,
  stepSurvey,
  withStoredSurveyAnswer,
  type SurveyRun,
} from './survey-run';

// The polls and the intermissions share two ids and one `order`.
const intermissions = [
  { id: 2, order: 1, title: 'Pause' },
  { id: 1, order: 0, title: 'Welcome' },
];
const start = startSurvey({
  pollGroupDetail: newPollGroup({ polls: [newPoll(2), newPoll(1)], intermissions }),
  pollResponses: [],
});
const onFirstPoll = stepSurvey(start, 1);
const answer = { submission: { pollId: 1, submissionValue: 'Trams' }, isFinal: true };

function titleOfCurrentStep(run: SurveyRun) {
  const { pollItem, intermission } = currentStep(run);
  return pollItem?.poll.title ?? intermission?.title;
}

it('steps through polls and intermissions in order, and stops at both ends', () => {
  const titles = [];
  let run = stepSurvey(start, -1);
  for (; !isSurveyComplete(run); run = stepSurvey(run, 1)) titles.push(titleOfCurrentStep(run));
  expect(titles).toEqual(['Welcome', 'Question 1', 'Pause', 'Question 2']);
  expect(isSurveyComplete(stepSurvey(run, -1))).toBe(true);
});

it.each([
  ['opens the next item', onFirstPoll, true, 'Pause'],
  ['does not open the next item if the user has changed the answer meanwhile', onFirstPoll, false, 'Question 1'],
  ['does not move a user who has pressed Next', stepSurvey(onFirstPoll, 1), true, 'Pause'],
  ['does not move a user who has pressed Previous', start, true, 'Welcome'],
  ['does not change the same poll of another session', { ...onFirstPoll, sessionId: 40 }, true, 'Question 1'],
])('a stored answer %s', (_, run, isFinal, title) => {
  expect(titleOfCurrentStep(withStoredSurveyAnswer(run, { ...answer, isFinal }))).toBe(title);
});

it('a reload keeps the current item, but the survey of another session starts at the first item', () => {
  expect(titleOfCurrentStep(startSurvey(onFirstPoll, onFirstPoll))).toBe('Question 1');
  expect(titleOfCurrentStep(startSurvey({ ...onFirstPoll, sessionId: 40 }, onFirstPoll))).toBe('Welcome');
});

it('shows the stored answer when the user returns to a poll', () => {
  const stored = stepSurvey(withStoredSurveyAnswer(onFirstPoll, answer), 1);
  expect(currentStep(stored)).toMatchObject({ initialValue: undefined });
  expect(currentStep(stepSurvey(stepSurvey(stored, -1), -1)).initialValue).toBe('Trams');
});

it('returns the polls that the user cannot return to after the next step', () => {
  const polls = [1, 2, 3, 4].map((id) => ({ ...newPoll(id), order: id === 1 ? 1 : id + 1 }));
  const pollGroupDetail = newPollGroup({ polls, intermissions: [{ id: 1, order: 2, title: 'Pause' }] });
  const unreachableIds = [0, 1, 2, 3, 4].map((currentIndex) =>
    pollsUnreachableAfterNext({ ...startSurvey({ pollGroupDetail, pollResponses: [] }), currentIndex }).map(
      ({ poll }) => poll.id,
    ),
  );
  expect(unreachableIds).toEqual([[1], [], [], [], [2, 3, 4]]);
});

it('counts answered polls, and lists as personal only surveys that the person has started', () => {
  const groups = [
    { id: 1, title: 'Started', polls: [1, 2] },
    { id: 2, title: 'Live', polls: [3], livepollgroup: 9 },
    { id: 3, title: 'Answered by another', polls: [4] },
  ];
  const responses = [1, 1, 3, 4].map((poll) => ({ poll, person: poll === 4 ? 8 : 7, response_obj: { response: 5 } }));
  expect(withProgress(personalSurveys(groups, responses, 7), responses)).toEqual([
    { pollGroup: groups[0], completed: 1, total: 2 },
  ]);
});
