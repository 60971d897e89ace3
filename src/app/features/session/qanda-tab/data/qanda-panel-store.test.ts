import { TestBed } from '@angular/core/testing';
import { AblyMessagingService } from '@core/realtime/ably-messaging.service';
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

test.each([
  ['the newest question first', [3, 2, 1], 0],
  ['an order of its own', [1, 3, 2], 1],
  ['a single question', [1], 1],
])('news for a list with %s cost what its order takes', (_, minutes, reads) => {
  const messages = new Subject<{ topic: string }>();
  const getTopicStream = (topic: string) => messages.pipe(filter((message) => message.topic === topic));
  const { answer, requests } = setUpStore(QandaPanelStoreService, {
    provide: AblyMessagingService,
    useValue: { getTopicStream },
  });
  TestBed.inject(QandaPanelStoreService).initialise(1);
  answer('/qanda/1/questions/', { next: null, previous: null, results: minutes.map((at) => question(at, at)) });
  answer('/qanda-votes/', []);
  answer('/qanda/1/', { id: 1, display_order: 'date' });

  const news = { topic: 'qandaquestion', action: 'update', data: question(2, 2, 1) };
  messages.next(news);
  vi.advanceTimersByTime(30_000);
  expect(requests('/qanda/1/questions/')).toHaveLength(reads);
});
