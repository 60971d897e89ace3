import { TestBed } from '@angular/core/testing';
import { AblyMessagingService } from '@core/data/realtime/ably-messaging.service';
import { setUpStore } from '@testing/store-test-bed';
import { filter, Subject } from 'rxjs';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { QandaPanelStoreService } from './qanda-panel-store.service';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

const question = (id: number, minute: number, num_votes = 0) => ({
  ...{ id, qanda: 1, num_votes, is_visible: true },
  created: `2026-06-10T10:0${minute}:00Z`,
});

function openPanel(minutes: number[]) {
  const messages = new Subject<{ topic: string; action: string; data: object }>();
  const getTopicStream = (topic: string) => messages.pipe(filter((message) => message.topic === topic));
  const store = setUpStore(QandaPanelStoreService, { provide: AblyMessagingService, useValue: { getTopicStream } });
  const panel = TestBed.inject(QandaPanelStoreService);
  panel.initialise(1);
  store.respond('/qanda/1/questions/', { next: null, previous: null, results: minutes.map((at) => question(at, at)) });
  store.respond('/qanda-votes/', []);
  store.respond('/qanda/1/', { id: 1, display_order: 'date' });
  const receive = (topic: string, action: string, data: object) => messages.next({ topic, action, data });
  return { ...store, panel, receive };
}

test.each([
  ['newest question first', [3, 2, 1], 0],
  ['another order', [1, 3, 2], 1],
  ['a single question, whose order is unknown', [1], 1],
])('a new vote reloads the questions unless they are sorted by date: %s', (_, minutes, reads) => {
  const { receive, requests } = openPanel(minutes);
  receive('qandaquestion', 'update', question(2, 2, 1));
  vi.advanceTimersByTime(30_000);
  expect(requests('/qanda/1/questions/')).toHaveLength(reads);
});

test("ignores questions and settings of another session's Q&A", () => {
  const { receive, panel } = openPanel([2, 1]);
  receive('qandaquestion', 'create', { ...question(9, 9), qanda: 2 });
  receive('qandasession', 'update', { id: 2, display_order: 'votes' });
  expect(panel.bundles().map((bundle) => bundle.question.id)).toEqual([2, 1]);
  expect(panel.qanda()?.id).toBe(1);
});
