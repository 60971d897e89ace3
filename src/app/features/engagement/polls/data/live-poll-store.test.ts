import { TestBed } from '@angular/core/testing';
import { provideRouter } from '@angular/router';
import { AuthenticationApiActions } from '@core/authentication/authentication.actions';
import type { AuthenticatedPerson } from '@core/authentication/authentication.model';
import { TriggerHandlerService } from '@core/event-triggers/trigger-handler.service';
import { AblyMessagingService } from '@core/realtime/ably-messaging.service';
import { MissedMessagesService } from '@core/realtime/missed-messages.service';
import { provideEffects } from '@ngrx/effects';
import { routerReducer } from '@ngrx/router-store';
import { provideState } from '@ngrx/store';
import { pollGroupOf } from '@testing/polls';
import { setUpStore } from '@testing/store-test-bed';
import { filter, Subject } from 'rxjs';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { LivePollPageEffects } from './live-poll-page.effects';
import { LivePollPageActions } from './live-polling.actions';
import { livePollingFeature } from './live-polling.reducer';

beforeEach(() => vi.useFakeTimers());
afterEach(() => vi.useRealTimers());

function openPage() {
  const messages = new Subject<{ topic: string; data: object }>();
  const getTopicStream = (...topics: string[]) => messages.pipe(filter(({ topic }) => topics.includes(topic)));
  const getMessageStream = (topics: string[]) => getTopicStream(...topics);
  const handle = vi.fn();
  const store = setUpStore(
    provideRouter([]),
    provideState('router', routerReducer),
    provideState(livePollingFeature),
    provideEffects(LivePollPageEffects),
    { provide: AblyMessagingService, useValue: { getMessageStream, getTopicStream } },
    { provide: TriggerHandlerService, useValue: { handle } },
  );
  store.dispatch(LivePollPageActions.enterPage({ livePollGroupId: 3 }));

  return {
    ...store,
    handle,
    item: () => store.read(livePollingFeature.selectLivePollPage).item,
    hear: (topic = 'poll', data: object = {}) => {
      messages.next({ topic, data });
      vi.advanceTimersByTime(500);
    },
    /** Without `votes`, the request for the allowance fails. */
    show: (object_id: number, votes?: number) => {
      store.answer('/livepollgroups/3/', { id: 3, pollgroups: [5], content_type: 'poll', object_id, can_answer: true });
      store.answer('/pollgroups/5/?expand=~all', pollGroupOf());
      store.refuse(`/polls/${object_id}/response/`, 404);
      if (votes) store.answer('/total-vote-count/', { total_vote_count: votes });
      else store.refuse('/total-vote-count/');
    },
  };
}

it('keeps an allowance through a dropped request, but not for the next poll', () => {
  const page = openPage();
  page.show(1, 4);
  page.hear();
  page.show(1);
  expect(page.item()?.allowedNumberOfResponses).toBe(4);

  page.hear();
  page.show(2);
  expect(page.item()?.allowedNumberOfResponses).toBe(1);
});

it('holds an answer only once it is stored, and never against the next poll', () => {
  const page = openPage();
  const submit = LivePollPageActions.submitPoll({ submission: { pollId: 1, submissionValue: [3, 8] } });
  page.show(1);
  page.dispatch(submit);
  page.dispatch(submit);
  page.refuse('/submit/');
  expect([page.item()?.pollResponse, page.toasts()]).toEqual([null, ['TOAST_WARN_MESSAGE_DEFAULT']]);

  page.dispatch(submit);
  page.hear();
  page.show(2);
  page.answer('/submit/');
  expect(page.item()?.pollResponse).toBeNull();
  expect(page.handle.mock.calls).toEqual([
    ['POLL_RESPONSE', 1],
    ['CHOICE_POLL_RESPONSE', 3],
    ['CHOICE_POLL_RESPONSE', 8],
  ]);
});

it('sends each answer once and in order, and shows the last, also when the poll is opened again meanwhile', () => {
  const page = openPage();
  const choose = (id: number) =>
    page.dispatch(LivePollPageActions.submitPoll({ submission: { pollId: 1, submissionValue: [id] } }));
  page.show(1);
  [3, 3, 8].forEach(choose);
  page.dispatch(LivePollPageActions.leavePage());
  page.dispatch(LivePollPageActions.enterPage({ livePollGroupId: 3 }));
  page.show(1);
  choose(8);

  const sent = [3, 8].map(() => {
    const request = page.request('/submit/');
    request.flush({});
    return JSON.stringify(request.request.body);
  });
  expect(sent).toEqual([expect.stringContaining('[3]'), expect.stringContaining('[8]')]);
  expect(page.requests('/submit/')).toEqual([]);
  expect(page.item()?.pollResponse?.response_obj.response).toEqual([8]);
});

it('is read again for the answers of this user, but not for those of everybody else in the hall', () => {
  const page = openPage();
  page.dispatch(
    AuthenticationApiActions.getAuthenticatedPersonSuccess({ authenticatedPerson: { id: 7 } as AuthenticatedPerson }),
  );
  page.show(1);
  for (const data of [{ person: 8 }, { person: null, anonymous_id: 'somebody' }, {}]) page.hear('pollresponse', data);
  expect(page.requests('/livepollgroups/')).toEqual([]);

  page.hear('pollresponse', { person: 7 });
  page.show(1);
});

it('asks once where the user stands, when the channel is joined moments after the first read', () => {
  const page = openPage();
  const catchUp = () => {
    TestBed.inject(MissedMessagesService).notice({ isFirstJoin: true });
    vi.advanceTimersByTime(2500);
  };
  const group = { id: 3, pollgroups: [5], content_type: 'poll', object_id: 1 };
  page.show(1, 4);
  catchUp();
  page.answer('/livepollgroups/3/', { ...group, can_answer: false });
  page.answer('/pollgroups/5/', pollGroupOf());
  expect(page.requests('/polls/')).toEqual([]);
  expect(page.item()).toMatchObject({ livePollGroup: { can_answer: false }, allowedNumberOfResponses: 4 });

  // A reload after a message has failed. The message may have been about the user's answer, so the next reload asks for
  // that too.
  page.hear();
  page.refuse('/livepollgroups/3/');
  catchUp();
  page.show(1, 3);
  expect(page.item()?.allowedNumberOfResponses).toBe(3);
});

it('does not show an answer that belongs to another session', () => {
  const page = openPage();
  page.show(1);
  page.dispatch(LivePollPageActions.submitPoll({ submission: { pollId: 1, submissionValue: [3], objectId: 40 } }));
  page.answer('/submit/');
  expect(page.item()?.pollResponse).toBeNull();
});
