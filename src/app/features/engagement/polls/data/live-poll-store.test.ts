import { TestBed } from '@angular/core/testing';
import { provideRouter } from '@angular/router';
import { AuthenticationActions, AuthenticationApiActions } from '@core/authentication/authentication.actions';
import type { AuthenticatedPerson } from '@core/authentication/authentication.model';
import { MissedMessagesService } from '@core/data/loading/missed-messages.service';
import { AblyMessagingService } from '@core/data/realtime/ably-messaging.service';
import { TriggerHandlerService } from '@core/navigation/event-triggers/trigger-handler.service';
import { provideEffects } from '@ngrx/effects';
import { routerReducer } from '@ngrx/router-store';
import { provideState } from '@ngrx/store';
import { loginWith } from '@testing/logins';
import { pollGroupOf, pollOf } from '@testing/polls';
import { setUpStore } from '@testing/store-test-bed';
import { filter, Subject } from 'rxjs';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { awaitsStanding, currentPollItem, currentStanding } from './live-poll';
import { LivePollPageEffects } from './live-poll-page.effects';
import { LivePollPageActions } from './live-polling.actions';
import { livePollingFeature } from './live-polling.reducer';

beforeEach(() => vi.useFakeTimers());
afterEach(() => vi.useRealTimers());

const GROUP = { id: 3, pollgroups: [5], content_type: 'poll', object_id: 1, can_answer: true };

function openPage() {
  const messages = new Subject<{ topic: string; action: string; data: object }>();
  const getTopicStream = (...topics: string[]) => messages.pipe(filter(({ topic }) => topics.includes(topic)));
  const handle = vi.fn();
  const store = setUpStore(
    provideRouter([]),
    provideState('router', routerReducer),
    provideState(livePollingFeature),
    provideEffects(LivePollPageEffects),
    { provide: AblyMessagingService, useValue: { getTopicStream } },
    { provide: TriggerHandlerService, useValue: { handle } },
  );
  const authenticatedPerson = { id: 7 } as AuthenticatedPerson;
  store.dispatch(AuthenticationApiActions.getAuthenticatedPersonSuccess({ authenticatedPerson }));
  store.dispatch(LivePollPageActions.enterPage({ livePollGroupId: 3 }));

  const state = () => store.read(livePollingFeature.selectLivePollPage);
  const item = () => state().item;
  const hear = (topic: string, data: object, action = 'update') => messages.next({ topic, action, data });
  /** Without `votes`, the request for the allowance fails. */
  const tellStanding = (pollId: number, votes?: number) => {
    store.refuse(`/polls/${pollId}/response/`, 404);
    if (votes) store.answer(`/polls/${pollId}/total-vote-count/`, { total_vote_count: votes });
    else store.refuse(`/polls/${pollId}/total-vote-count/`);
  };
  return {
    ...store,
    handle,
    status: () => state().status,
    isHeldBack: () => awaitsStanding(state()),
    standing: () => {
      const shown = item();
      return shown && currentStanding(shown);
    },
    title: () => {
      const shown = item();
      return shown && currentPollItem(shown)?.poll.title;
    },
    hear,
    moveTo: (object_id: number) => hear('livepollgroup', { ...GROUP, object_id }),
    tellStanding,
    show: (object_id: number, votes?: number) => {
      store.answer('/livepollgroups/3/', { ...GROUP, object_id });
      store.answer('/pollgroups/5/?expand=~all', pollGroupOf());
      tellStanding(object_id, votes);
    },
  };
}

/** By then, each phone of a hall has asked. */
const passHall = () => vi.advanceTimersByTime(10_000);

it('shows the next question at once, and asks where the user stands on each, also when the staff come back to one', () => {
  const page = openPage();
  page.show(1, 1);
  page.dispatch(LivePollPageActions.submitPoll({ submission: { pollId: 1, submissionValue: 'Yes' } }));
  page.answer('/submit/');
  page.moveTo(2);
  expect([page.title(), page.requests('')]).toEqual(['Question 2', []]);
  passHall();
  page.tellStanding(2, 1);

  // The answers have been deleted, for another vote.
  page.moveTo(1);
  expect([page.title(), page.standing()?.pollResponse?.response_obj.response]).toEqual(['Question 1', 'Yes']);
  passHall();
  page.tellStanding(1, 3);
  expect(page.standing()).toMatchObject({ pollResponse: null, allowedNumberOfResponses: 3 });
  expect(page.requests('')).toEqual([]);
});

it('asks anew who may vote each time the vote is opened, unhurried by taps, and only once for a new question', () => {
  const page = openPage();
  page.show(1, 1);
  for (const votes of [3, 2]) {
    page.hear('livepollgroup', { ...GROUP, can_answer: false });
    passHall();
    expect(page.requests('')).toEqual([]);
    page.hear('livepollgroup', GROUP);
    page.hear('livepollgroup', GROUP);
    document.body.click();
    expect(page.requests('')).toEqual([]);
    passHall();
    page.tellStanding(1, votes);
    expect(page.standing()?.allowedNumberOfResponses).toBe(votes);
  }
  page.hear('livepollgroup', { ...GROUP, object_id: 2, can_answer: false });
  page.moveTo(2);
  document.body.click();
  page.tellStanding(2, 1);
  passHall();
  expect(page.requests('')).toEqual([]);
  page.hear('livepollgroup', { ...GROUP, object_id: 2, can_answer: false });
  page.moveTo(2);
  passHall();
  page.tellStanding(2, 3);
});

it.each<[string, (page: ReturnType<typeof openPage>) => void]>([
  ['is known', (page) => page.tellStanding(1, 1)],
  ['cannot be known', (page) => page.refuse('/polls/1/response/')],
  ['takes long to come', () => vi.advanceTimersByTime(5000)],
])('holds only its first question back, until the earlier answer %s', (_, end) => {
  const page = openPage();
  page.answer('/livepollgroups/3/', GROUP);
  page.answer('/pollgroups/5/', pollGroupOf());
  expect(page.isHeldBack()).toBe(true);
  end(page);
  expect(page.isHeldBack()).toBe(false);
  page.moveTo(2);
  expect([page.title(), page.isHeldBack()]).toEqual(['Question 2', false]);
});

it('asks again after an empty answer', () => {
  const page = openPage();
  page.answer('/livepollgroups/3/', null);
  vi.advanceTimersByTime(6000);
  page.answer('/livepollgroups/3/', GROUP);
  page.answer('/pollgroups/5/', {});
  vi.advanceTimersByTime(12_000);
  page.answer('/livepollgroups/3/', GROUP);
  page.answer('/pollgroups/5/', pollGroupOf());
  expect(page.title()).toBe('Question 1');
});

it('misses no question that is put on while the page loads', () => {
  const page = openPage();
  page.moveTo(2);
  page.answer('/livepollgroups/3/', GROUP);
  page.answer('/pollgroups/5/', pollGroupOf());
  page.tellStanding(2, 3);
  expect([page.title(), page.standing()?.allowedNumberOfResponses]).toEqual(['Question 2', 3]);
});

it('loads until it has a question that was just written, or knows that there is none', () => {
  const page = openPage();
  page.show(1, 1);
  page.hear('poll', { id: 2 });
  passHall();
  page.moveTo(9);
  // This answer is older than the question.
  page.answer('/pollgroups/5/', pollGroupOf());
  expect(page.status()).toBe('loading');
  passHall();
  page.answer('/pollgroups/5/', pollGroupOf({ polls: [pollOf(9)] }));
  expect([page.status(), page.title()]).toEqual(['loaded', 'Question 9']);

  page.moveTo(8);
  expect(page.status()).toBe('loading');
  passHall();
  page.answer('/pollgroups/5/', pollGroupOf());
  expect([page.status(), page.title()]).toEqual(['loaded', undefined]);
  page.moveTo(9);
  page.moveTo(8);
  expect(page.status()).toBe('loading');
});

it('finds its way back to a group that the staff have left for a moment', () => {
  const page = openPage();
  page.show(1, 1);
  page.hear('livepollgroup', { ...GROUP, pollgroups: [7], object_id: 71 });
  passHall();
  const otherGroup = page.request('/pollgroups/7/');
  page.moveTo(1);
  otherGroup.flush(pollGroupOf({ id: 7, polls: [pollOf(71)] }));
  passHall();
  page.answer('/pollgroups/5/', pollGroupOf());
  expect([page.status(), page.title()]).toEqual(['loaded', 'Question 1']);
});

it('asks for no group that the staff may have deleted while messages were missed', () => {
  const page = openPage();
  page.show(1, 1);
  passHall();
  TestBed.inject(MissedMessagesService).reportGap();
  passHall();
  expect(page.requests('/pollgroups/')).toEqual([]);
  page.answer('/livepollgroups/3/', { ...GROUP, pollgroups: [7], object_id: 71 });
  page.answer('/pollgroups/7/', pollGroupOf({ id: 7, polls: [pollOf(71)] }));
  expect([page.status(), page.title()]).toEqual(['loaded', 'Question 71']);
});

it.each<[string, object, string[]]>([
  ['livepollgroup', GROUP, []],
  ['livepollgroup', { ...GROUP, can_answer: false }, []],
  ['livepollgroup', { ...GROUP, object_id: null }, []],
  ['livepollgroup', { ...GROUP, id: 4, object_id: 2 }, []],
  ['livepollgroup', { ...GROUP, pollgroups: [7], object_id: null }, ['/pollgroups/7/']],
  ['livepollgroup', { ...GROUP, pollgroups: [7] }, ['/pollgroups/7/']],
  ['livepollgroup', { ...GROUP, object_id: 9 }, ['/pollgroups/5/']],
  ['livepollgroup', { id: 3 }, ['/livepollgroups/3/']],
  ['poll', { id: 2 }, ['/pollgroups/5/']],
  ['poll', { id: 99 }, []],
  ['textpoll', {}, ['/pollgroups/5/']],
  ['pollresponse', { poll: 1, person: 8, response_obj: { response: 'Yes' } }, []],
  [
    'pollresponse',
    { poll: 1, person: 7, response_obj: { response: 'Yes' } },
    ['/polls/1/response/', '/polls/1/total-vote-count/'],
  ],
  ['pollresponse', { poll: 98, person: 7, response_obj: { response: 'Yes' } }, []],
])('a %s message with %j asks for %j', (topic, data, paths) => {
  const page = openPage();
  page.show(1, 1);
  vi.advanceTimersByTime(500);
  page.hear(topic, data);
  passHall();
  expect(page.requests('').map(({ request }) => /demo(\/.*\/)/.exec(request.url)?.[1])).toEqual(paths);
});

it('asks again where the user stands after a failure, but not after a refusal', () => {
  const page = openPage();
  page.show(1);
  vi.advanceTimersByTime(6000);
  page.refuse('/polls/1/response/', 404);
  page.refuse('/polls/1/total-vote-count/', 403);
  vi.advanceTimersByTime(600_000);
  expect(page.requests('')).toEqual([]);
});

it('keeps an allowance through a dropped request', () => {
  const page = openPage();
  page.show(1, 4);
  passHall();
  TestBed.inject(MissedMessagesService).reportGap();
  passHall();
  page.show(1);
  expect(page.standing()?.allowedNumberOfResponses).toBe(4);
});

it('holds an answer only once it is stored, and never against the next poll', () => {
  const page = openPage();
  const submit = LivePollPageActions.submitPoll({ submission: { pollId: 1, submissionValue: [3, 8] } });
  page.show(1, 1);
  page.dispatch(submit);
  page.dispatch(submit);
  page.refuse('/submit/');
  expect([page.standing()?.pollResponse, page.toasts()]).toEqual([null, ['TOAST_WARN_MESSAGE_DEFAULT']]);

  page.dispatch(submit);
  page.moveTo(2);
  page.answer('/submit/');
  expect(page.standing()?.pollResponse).toBeNull();
  expect(page.handle.mock.calls).toEqual([
    ['POLL_RESPONSE', 1],
    ['CHOICE_POLL_RESPONSE', 3],
    ['CHOICE_POLL_RESPONSE', 8],
  ]);
  page.moveTo(1);
  expect(page.standing()?.pollResponse?.response_obj.response).toEqual([3, 8]);
});

it('looks for an answer whose confirmation was lost in the session that it was given in', () => {
  const page = openPage();
  const submission = { pollId: 1, submissionValue: 'Yes', objectId: 40, contentType: 'session' };
  page.show(1, 1);
  page.dispatch(LivePollPageActions.submitPoll({ submission }));
  page.refuse('/submit/', 504);
  page.answer('/polls/1/response/?content_type=session&object_id=40', { response_obj: { response: 'Yes' } });
  expect(page.toasts()).toEqual(['RESPONSE_SUBMITTED']);
});

it('keeps an answer that is stored before it is known where the user stands', () => {
  const page = openPage();
  page.answer('/livepollgroups/3/', GROUP);
  page.refuse('/polls/1/response/', 404);
  page.dispatch(LivePollPageActions.submitPoll({ submission: { pollId: 1, submissionValue: 'Yes' } }));
  page.answer('/submit/');
  page.answer('/total-vote-count/', { total_vote_count: 1 });
  expect(page.standing()?.pollResponse?.response_obj.response).toBe('Yes');
});

it('offers no proxy votes again that are cast while the server is asked for them', () => {
  const page = openPage();
  page.dispatch(AuthenticationActions.setUserAuthInfo({ userAuthInfo: loginWith('token') }));
  page.answer('/livepollgroups/3/', GROUP);
  page.answer('/pollgroups/5/', pollGroupOf());
  page.tellStanding(1, 3);
  page.dispatch(LivePollPageActions.submitProxyVotes({ pollId: 1, responses: ['Yes', 'No'] }));
  page.answer('/submit-proxy/');
  page.answer('/proxy-responses/', []);
  page.tellStanding(1, 3);
  page.answer('/proxy-responses/', [{}]);
  expect(page.standing()?.hasSubmittedProxyResponses).toBe(true);
});

it('asks for nothing after proxy votes of its own', () => {
  const page = openPage();
  page.show(1, 1);
  page.dispatch(LivePollPageActions.submitProxyVotes({ pollId: 1, responses: ['Yes'] }));
  page.hear('pollresponse', { poll: 1, person: 7 }, 'create');
  page.answer('/submit-proxy/');
  passHall();
  expect(page.requests('')).toEqual([]);
});

it('sends each answer once and in order, and shows the last, also when the poll is opened again meanwhile', () => {
  const page = openPage();
  const choose = (id: number) =>
    page.dispatch(LivePollPageActions.submitPoll({ submission: { pollId: 1, submissionValue: [id] } }));
  page.show(1, 1);
  [3, 3, 8].forEach(choose);
  page.dispatch(LivePollPageActions.leavePage());
  page.dispatch(LivePollPageActions.enterPage({ livePollGroupId: 3 }));
  page.show(1, 1);
  choose(8);

  const sent = [3, 8].map(() => {
    const request = page.request('/submit/');
    request.flush({});
    return JSON.stringify(request.request.body);
  });
  expect(sent).toEqual([expect.stringContaining('[3]'), expect.stringContaining('[8]')]);
  expect(page.requests('/submit/')).toEqual([]);
  expect(page.standing()?.pollResponse?.response_obj.response).toEqual([8]);

  page.hear('pollresponse', { poll: 1, person: 7, response_obj: { response: [8] } });
  passHall();
  expect(page.requests('')).toEqual([]);
});

it('asks once where the user stands, when the channel is joined moments after the first read', () => {
  const page = openPage();
  page.show(1, 1);
  TestBed.inject(MissedMessagesService).reportGap({ isFirstJoin: true });
  vi.advanceTimersByTime(2500);
  page.answer('/livepollgroups/3/', GROUP);
  // What is heard meanwhile is newer than the answer.
  page.moveTo(2);
  page.answer('/pollgroups/5/', pollGroupOf());
  expect([page.title(), page.requests('/polls/')]).toEqual(['Question 2', []]);
});

it('does not show an answer that belongs to another session', () => {
  const page = openPage();
  page.show(1);
  page.dispatch(LivePollPageActions.submitPoll({ submission: { pollId: 1, submissionValue: [3], objectId: 40 } }));
  page.answer('/submit/');
  expect(page.standing()?.pollResponse).toBeNull();
});
