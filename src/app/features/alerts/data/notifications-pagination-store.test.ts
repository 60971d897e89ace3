import { TestBed } from '@angular/core/testing';
import { AblyMessagingService } from '@core/realtime/ably-messaging.service';
import { MissedMessagesService } from '@core/realtime/missed-messages.service';
import { setUpStore } from '@testing/store-test-bed';
import { NEVER } from 'rxjs';
import { expect, onTestFinished, test, vi } from 'vitest';
import { NotificationsPaginationStoreService } from './notifications-pagination-store.service';

test('what came unheard goes on top, and the reader keeps their place', () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const page = (...ids: number[]) => ({ count: 6, results: ids.map((id) => ({ id })) });
  const { answer } = setUpStore(NotificationsPaginationStoreService, {
    provide: AblyMessagingService,
    useValue: { getPrivateEventStream: () => NEVER },
  });
  const inbox = TestBed.inject(NotificationsPaginationStoreService);
  inbox.initialise({ page: 1, limit: 2, archived: false });
  answer('offset=0', page(6, 5));
  inbox.nextPage();
  answer('offset=2', page(4, 3));

  TestBed.inject(MissedMessagesService).notice();
  vi.advanceTimersByTime(2500);
  answer('offset=0', page(7, 6));
  expect(inbox.rows().map(({ id }) => id)).toEqual([7, 6, 5, 4, 3]);

  inbox.nextPage();
  answer('offset=4', page(3, 2));
  expect(inbox.rows().map(({ id }) => id)).toEqual([7, 6, 5, 4, 3, 2]);
});
