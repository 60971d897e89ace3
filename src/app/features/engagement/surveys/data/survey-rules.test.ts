import { newPollGroup, newPoll } from '@testing/polls';
import { expect, it } from 'vitest';
import { personalSurveys, withProgress } from './survey-progress';
import {
  currentStep,
  isSurveyComplete,
  pollsUnreachableAfterNext,
  startSurvey,
  stepSurvey,
  surveyAnswerStored,
  type SurveyRun,
} from './survey-run';

// Here polls and intermissions share two ids, and one place in the order.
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

function shown(run: SurveyRun) {
  const { pollItem, intermission } = currentStep(run);
  return pollItem?.poll.title ?? intermission?.title;
}

it('walks through polls and intermissions in order, and stops at both ends', () => {
  const seen = [];
  let run = stepSurvey(start, -1);
  for (; !isSurveyComplete(run); run = stepSurvey(run, 1)) seen.push(shown(run));
  expect(seen).toEqual(['Welcome', 'Question 1', 'Pause', 'Question 2']);
  expect(isSurveyComplete(stepSurvey(run, -1))).toBe(true);
});

it.each([
  ['steps on from its poll', onFirstPoll, true, 'Pause'],
  ['stays where it has been changed meanwhile', onFirstPoll, false, 'Question 1'],
  ['stays where Next has led', stepSurvey(onFirstPoll, 1), true, 'Pause'],
  ['stays where Previous has led', start, true, 'Welcome'],
  ['leaves the same poll of another session alone', { ...onFirstPoll, sessionId: 40 }, true, 'Question 1'],
])('a stored answer %s', (_, run, isFinal, title) => {
  expect(shown(surveyAnswerStored(run, { ...answer, isFinal }))).toBe(title);
});

it('keeps its place as it is read again, but not for another session', () => {
  expect(shown(startSurvey(onFirstPoll, onFirstPoll))).toBe('Question 1');
  expect(shown(startSurvey({ ...onFirstPoll, sessionId: 40 }, onFirstPoll))).toBe('Welcome');
});

it('shows the stored answer on coming back', () => {
  const stored = stepSurvey(surveyAnswerStored(onFirstPoll, answer), 1);
  expect(currentStep(stored)).toMatchObject({ initialValue: undefined });
  expect(currentStep(stepSurvey(stepSurvey(stored, -1), -1)).initialValue).toBe('Trams');
});

it('knows which polls a step puts out of reach', () => {
  const polls = [1, 2, 3, 4].map((id) => ({ ...newPoll(id), order: id === 1 ? 1 : id + 1 }));
  const pollGroupDetail = newPollGroup({ polls, intermissions: [{ id: 1, order: 2, title: 'Pause' }] });
  const leftBehind = [0, 1, 2, 3, 4].map((currentIndex) =>
    pollsUnreachableAfterNext({ ...startSurvey({ pollGroupDetail, pollResponses: [] }), currentIndex }).map(
      ({ poll }) => poll.id,
    ),
  );
  expect(leftBehind).toEqual([[1], [], [], [], [2, 3, 4]]);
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
