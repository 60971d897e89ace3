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
import { newLogin } from '@testing/logins';
import { newPollGroup, newPoll } from '@testing/polls';
import { setUpStore } from '@testing/store-test-bed';
import { filter, Subject } from 'rxjs';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { awaitsResponseStatus, currentPollItem, currentResponseStatus } from './live-poll';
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
  const receive = (topic: string, data: object, action = 'update') => messages.next({ topic, action, data });
  /**
   * Responds to the requests for the user's earlier answer and for their number of votes. Without `votes`, the request
   * for the number fails.
   */
  const respondWithStatus = (pollId: number, votes?: number) => {
    store.respondWithError(`/polls/${pollId}/response/`, 404);
    if (votes) store.respond(`/polls/${pollId}/total-vote-count/`, { total_vote_count: votes });
    else store.respondWithError(`/polls/${pollId}/total-vote-count/`);
  };
  return {
    ...store,
    handle,
    status: () => state().status,
    isFirstQuestionWaiting: () => awaitsResponseStatus(state()),
    responseStatus: () => {
      const shown = item();
      return shown && currentResponseStatus(shown);
    },
    title: () => {
      const shown = item();
      return shown && currentPollItem(shown)?.poll.title;
    },
    receive,
    moveTo: (object_id: number) => receive('livepollgroup', { ...GROUP, object_id }),
    respondWithStatus,
    show: (object_id: number, votes?: number) => {
      store.respond('/livepollgroups/3/', { ...GROUP, object_id });
      store.respond('/pollgroups/5/?expand=~all', newPollGroup());
      respondWithStatus(object_id, votes);
    },
  };
}

/** Waits for longer than the random delay before a request. */
const passStagger = () => vi.advanceTimersByTime(10_000);

it('shows the next question immediately, and loads its response status even if the staff have shown it before', () => {
  const page = openPage();
  page.show(1, 1);
  page.dispatch(LivePollPageActions.submitPoll({ submission: { pollId: 1, submissionValue: 'Yes' } }));
  page.respond('/submit/');
  page.moveTo(2);
  expect([page.title(), page.requests('')]).toEqual(['Question 2', []]);
  passStagger();
  page.respondWithStatus(2, 1);

  // The staff have deleted the answers to question 1, and show it again. The old answer stays until the response status
  // reloads, after a random delay.
  page.moveTo(1);
  expect([page.title(), page.responseStatus()?.pollResponse?.response_obj.response]).toEqual(['Question 1', 'Yes']);
  passStagger();
  page.respondWithStatus(1, 3);
  expect(page.responseStatus()).toMatchObject({ pollResponse: null, allowedNumberOfResponses: 3 });
  expect(page.requests('')).toEqual([]);
});

it('reloads the number of votes whenever the vote opens, not earlier after a tap, and once for a new question', () => {
  const page = openPage();
  page.show(1, 1);
  for (const votes of [3, 2]) {
    page.receive('livepollgroup', { ...GROUP, can_answer: false });
    passStagger();
    expect(page.requests('')).toEqual([]);
    page.receive('livepollgroup', GROUP);
    page.receive('livepollgroup', GROUP);
    document.body.click();
    expect(page.requests('')).toEqual([]);
    passStagger();
    page.respondWithStatus(1, votes);
    expect(page.responseStatus()?.allowedNumberOfResponses).toBe(votes);
  }
  // Waits for the minimum interval between two reloads, because the last reload may have only just begun.
  vi.advanceTimersByTime(1000);
  page.receive('livepollgroup', { ...GROUP, object_id: 2, can_answer: false });
  page.moveTo(2);
  document.body.click();
  page.respondWithStatus(2, 1);
  passStagger();
  expect(page.requests('')).toEqual([]);
  page.receive('livepollgroup', { ...GROUP, object_id: 2, can_answer: false });
  page.moveTo(2);
  passStagger();
  page.respondWithStatus(2, 3);
});

it.each<[string, (page: ReturnType<typeof openPage>) => void]>([
  ['is loaded', (page) => page.respondWithStatus(1, 1)],
  ['fails to load', (page) => page.respondWithError('/polls/1/response/')],
  ['takes too long', () => vi.advanceTimersByTime(5000)],
])('shows the first question only when the earlier answer %s, and the next immediately', (_, end) => {
  const page = openPage();
  page.respond('/livepollgroups/3/', GROUP);
  page.respond('/pollgroups/5/', newPollGroup());
  expect(page.isFirstQuestionWaiting()).toBe(true);
  end(page);
  expect(page.isFirstQuestionWaiting()).toBe(false);
  page.moveTo(2);
  expect([page.title(), page.isFirstQuestionWaiting()]).toEqual(['Question 2', false]);
});

it('retries after an empty response', () => {
  const page = openPage();
  page.respond('/livepollgroups/3/', null);
  vi.advanceTimersByTime(6000);
  page.respond('/livepollgroups/3/', GROUP);
  page.respond('/pollgroups/5/', {});
  vi.advanceTimersByTime(12_000);
  page.respond('/livepollgroups/3/', GROUP);
  page.respond('/pollgroups/5/', newPollGroup());
  expect(page.title()).toBe('Question 1');
});

it('shows a question that the staff select while the page loads', () => {
  const page = openPage();
  page.moveTo(2);
  page.respond('/livepollgroups/3/', GROUP);
  page.respond('/pollgroups/5/', newPollGroup());
  page.respondWithStatus(2, 3);
  expect([page.title(), page.responseStatus()?.allowedNumberOfResponses]).toEqual(['Question 2', 3]);
});

it('shows a spinner until a new question is loaded, or turns out not to exist', () => {
  const page = openPage();
  page.show(1, 1);
  page.receive('poll', { id: 2 });
  passStagger();
  page.moveTo(9);
  // This response was sent before the staff created question 9, so the page keeps loading.
  page.respond('/pollgroups/5/', newPollGroup());
  expect(page.status()).toBe('loading');
  passStagger();
  page.respond('/pollgroups/5/', newPollGroup({ polls: [newPoll(9)] }));
  expect([page.status(), page.title()]).toEqual(['loaded', 'Question 9']);

  page.moveTo(8);
  expect(page.status()).toBe('loading');
  passStagger();
  page.respond('/pollgroups/5/', newPollGroup());
  expect([page.status(), page.title()]).toEqual(['loaded', undefined]);
  page.moveTo(9);
  page.moveTo(8);
  expect(page.status()).toBe('loading');
});

it('shows the question again after the staff have briefly switched to another poll group', () => {
  const page = openPage();
  page.show(1, 1);
  page.receive('livepollgroup', { ...GROUP, pollgroups: [7], object_id: 71 });
  passStagger();
  const otherGroup = page.request('/pollgroups/7/');
  page.moveTo(1);
  otherGroup.flush(newPollGroup({ id: 7, polls: [newPoll(71)] }));
  passStagger();
  page.respond('/pollgroups/5/', newPollGroup());
  expect([page.status(), page.title()]).toEqual(['loaded', 'Question 1']);
});

it('after missed messages, does not request a poll group that may have been deleted', () => {
  const page = openPage();
  page.show(1, 1);
  passStagger();
  TestBed.inject(MissedMessagesService).reportGap();
  passStagger();
  expect(page.requests('/pollgroups/')).toEqual([]);
  page.respond('/livepollgroups/3/', { ...GROUP, pollgroups: [7], object_id: 71 });
  page.respond('/pollgroups/7/', newPollGroup({ id: 7, polls: [newPoll(71)] }));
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
])('after a %s message with %j, requests %j', (topic, data, paths) => {
  const page = openPage();
  page.show(1, 1);
  vi.advanceTimersByTime(500);
  page.receive(topic, data);
  passStagger();
  expect(page.requests('').map(({ request }) => /demo(\/.*\/)/.exec(request.url)?.[1])).toEqual(paths);
});

it('retries to load the response status after a failure, but not after a 4xx response', () => {
  const page = openPage();
  page.show(1);
  vi.advanceTimersByTime(6000);
  page.respondWithError('/polls/1/response/', 404);
  page.respondWithError('/polls/1/total-vote-count/', 403);
  vi.advanceTimersByTime(600_000);
  expect(page.requests('')).toEqual([]);
});

it('keeps the number of votes if its reload fails', () => {
  const page = openPage();
  page.show(1, 4);
  passStagger();
  TestBed.inject(MissedMessagesService).reportGap();
  passStagger();
  page.show(1);
  expect(page.responseStatus()?.allowedNumberOfResponses).toBe(4);
});

it('shows an answer only once it is stored, and not on the next poll', () => {
  const page = openPage();
  const submit = LivePollPageActions.submitPoll({ submission: { pollId: 1, submissionValue: [3, 8] } });
  page.show(1, 1);
  page.dispatch(submit);
  page.dispatch(submit);
  page.respondWithError('/submit/');
  expect([page.responseStatus()?.pollResponse, page.toasts()]).toEqual([null, ['TOAST_WARN_MESSAGE_DEFAULT']]);

  page.dispatch(submit);
  page.moveTo(2);
  page.respond('/submit/');
  expect(page.responseStatus()?.pollResponse).toBeNull();
  expect(page.handle.mock.calls).toEqual([
    ['POLL_RESPONSE', 1],
    ['CHOICE_POLL_RESPONSE', 3],
    ['CHOICE_POLL_RESPONSE', 8],
  ]);
  page.moveTo(1);
  expect(page.responseStatus()?.pollResponse?.response_obj.response).toEqual([3, 8]);
});

it('after a lost response, looks for the answer in the session to which it belongs', () => {
  const page = openPage();
  const submission = { pollId: 1, submissionValue: 'Yes', objectId: 40, contentType: 'session' };
  page.show(1, 1);
  page.dispatch(LivePollPageActions.submitPoll({ submission }));
  page.respondWithError('/submit/', 504);
  page.respond('/polls/1/response/?content_type=session&object_id=40', { response_obj: { response: 'Yes' } });
  expect(page.toasts()).toEqual(['RESPONSE_SUBMITTED']);
});

it('keeps an answer that is stored while the response status is loading', () => {
  const page = openPage();
  page.respond('/livepollgroups/3/', GROUP);
  page.respondWithError('/polls/1/response/', 404);
  page.dispatch(LivePollPageActions.submitPoll({ submission: { pollId: 1, submissionValue: 'Yes' } }));
  page.respond('/submit/');
  page.respond('/total-vote-count/', { total_vote_count: 1 });
  expect(page.responseStatus()?.pollResponse?.response_obj.response).toBe('Yes');
});

it('does not offer the proxy votes again if they are cast while the response status is loading', () => {
  const page = openPage();
  page.dispatch(AuthenticationActions.setUserAuthInfo({ userAuthInfo: newLogin('token') }));
  page.respond('/livepollgroups/3/', GROUP);
  page.respond('/pollgroups/5/', newPollGroup());
  page.respondWithStatus(1, 3);
  page.dispatch(LivePollPageActions.submitProxyVotes({ pollId: 1, responses: ['Yes', 'No'] }));
  page.respond('/submit-proxy/');
  page.respond('/proxy-responses/', []);
  page.respondWithStatus(1, 3);
  page.respond('/proxy-responses/', [{}]);
  expect(page.responseStatus()?.hasSubmittedProxyResponses).toBe(true);
});

it("sends no requests after a message about the user's own proxy votes", () => {
  const page = openPage();
  page.show(1, 1);
  page.dispatch(LivePollPageActions.submitProxyVotes({ pollId: 1, responses: ['Yes'] }));
  page.receive('pollresponse', { poll: 1, person: 7 }, 'create');
  page.respond('/submit-proxy/');
  passStagger();
  expect(page.requests('')).toEqual([]);
});

it('sends each answer once and in order, and shows the last, even if the user reopens the poll meanwhile', () => {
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
  expect(page.responseStatus()?.pollResponse?.response_obj.response).toEqual([8]);

  page.receive('pollresponse', { poll: 1, person: 7, response_obj: { response: [8] } });
  passStagger();
  expect(page.requests('')).toEqual([]);
});

it('loads the response status once if the channel is joined moments after the first read', () => {
  const page = openPage();
  page.show(1, 1);
  TestBed.inject(MissedMessagesService).reportGap({ isFirstJoin: true });
  vi.advanceTimersByTime(2500);
  page.respond('/livepollgroups/3/', GROUP);
  // The staff show question 2 before the reload has ended. The reload must not undo that.
  page.moveTo(2);
  page.respond('/pollgroups/5/', newPollGroup());
  expect([page.title(), page.requests('/polls/')]).toEqual(['Question 2', []]);
});

it('does not show an answer that belongs to another session', () => {
  const page = openPage();
  page.show(1);
  page.dispatch(LivePollPageActions.submitPoll({ submission: { pollId: 1, submissionValue: [3], objectId: 40 } }));
  page.respond('/submit/');
  expect(page.responseStatus()?.pollResponse).toBeNull();
});
