import { TestBed } from '@angular/core/testing';
import { AuthenticationApiActions } from '@core/authentication/authentication.actions';
import type { AuthenticatedPerson } from '@core/authentication/authentication.model';
import { AblyMessagingService } from '@core/data/realtime/ably-messaging.service';
import { provideEffects } from '@ngrx/effects';
import { provideState } from '@ngrx/store';
import { newPollGroup, newPoll } from '@testing/polls';
import { setUpStore } from '@testing/store-test-bed';
import { filter, Subject } from 'rxjs';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { sessionPageFeature } from '../data/session-page.reducer';
import { AgendaSessionPollTabComponent } from './session-poll-tab.component';
import { AgendaSessionPollTabEffects } from './session-poll-tab.effects';
import { sessionPollTabFeature } from './session-poll-tab.reducer';

beforeEach(() => vi.useFakeTimers());
afterEach(() => vi.useRealTimers());

function openTab() {
  const messages = new Subject<{ topic: string; action: string; data: object }>();
  const getTopicStream = (...topics: string[]) => messages.pipe(filter(({ topic }) => topics.includes(topic)));
  const store = setUpStore(
    provideState(sessionPageFeature),
    provideState(sessionPollTabFeature),
    provideEffects(AgendaSessionPollTabEffects),
    { provide: AblyMessagingService, useValue: { getTopicStream } },
  );
  const open = () => {
    const tab = TestBed.createComponent(AgendaSessionPollTabComponent);
    tab.componentRef.setInput('livePollGroupId', 3);
    tab.detectChanges();
    return tab;
  };
  const receive = (topic: string, data: object) => {
    messages.next({ topic, action: 'update', data });
    vi.advanceTimersByTime(10_000);
  };
  const showIntermission = () => {
    store.respond('/livepollgroups/3/', { id: 3, pollgroups: [5], content_type: 'pollintermission', object_id: 1 });
    const polls = [newPoll(1, { choicepoll: { id: 1, min_choices: 1, max_choices: 1, choices: [] } })];
    store.respond('/pollgroups/5/', newPollGroup({ polls, intermissions: [{ id: 1, order: 0, title: 'Pause' }] }));
  };
  open().destroy();
  return { ...store, open, receive, showIntermission };
}

it.each([
  ['livepollgroup', { id: 3 }, 1],
  ['livepollgroup', { id: 4 }, 0],
  ['pollintermission', { id: 1 }, 1],
  ['choicepoll', { id: 1 }, 0],
  ['ratingpoll', {}, 0],
  ['pollresponse', { person: 9, poll: 1 }, 1],
  ['pollresponse', { person: 9, poll: 2 }, 0],
  ['pollresponse', { person: 8, poll: 1 }, 0],
  ['pollresponse', {}, 0],
])('during an intermission, a %s message about %o puts %i dots on the tab', (topic, data, dots) => {
  const tab = openTab();
  const authenticatedPerson = { id: 9 } as AuthenticatedPerson;
  tab.dispatch(AuthenticationApiActions.getAuthenticatedPersonSuccess({ authenticatedPerson }));
  tab.showIntermission();
  tab.receive(topic, data);
  expect(tab.read(sessionPageFeature.selectTabNotifications)).toHaveLength(dots);
});

it('reloads when the tab is reopened only if the poll has failed to load', () => {
  const tab = openTab();
  tab.respondWithError('/livepollgroups/3/');
  expect(tab.read(sessionPollTabFeature.selectStatus)).toBe('failed');

  tab.open();
  tab.showIntermission();
  tab.open();
  expect(tab.requests('/livepollgroups/')).toEqual([]);
});

it('shows the stored answer once it is loaded, without an empty field before that', () => {
  const tab = openTab();
  const view = tab.open();
  const answerShown = () => {
    view.detectChanges();
    return (view.nativeElement as HTMLElement).querySelector('textarea')?.value;
  };
  tab.respond('/livepollgroups/3/', { id: 3, pollgroups: [5], content_type: 'poll', object_id: 1 });
  tab.respond('/pollgroups/5/', newPollGroup());
  expect(answerShown()).toBeUndefined();
  tab.respond('/polls/1/response/', { poll: 1, response_obj: { response: 'Yes' } });
  tab.respond('/polls/1/total-vote-count/', { total_vote_count: 1 });
  expect(answerShown()).toBe('Yes');
});

it('loads the next poll group after a message, even if the first one has failed to load', () => {
  const tab = openTab();
  const group = { id: 3, pollgroups: [5], content_type: 'poll', object_id: 1 };
  tab.respond('/livepollgroups/3/', group);
  tab.respondWithError('/pollgroups/5/', 404);
  expect(tab.read(sessionPollTabFeature.selectStatus)).toBe('failed');
  const next = { ...group, pollgroups: [7] };
  tab.receive('livepollgroup', next);
  tab.respond('/livepollgroups/3/', next);
  tab.respond('/pollgroups/7/', newPollGroup({ id: 7 }));
  expect(tab.read(sessionPollTabFeature.selectStatus)).toBe('loaded');
});
