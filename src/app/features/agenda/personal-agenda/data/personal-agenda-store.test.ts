import { AblyMessagingService } from '@core/data/realtime/ably-messaging.service';
import { provideEffects } from '@ngrx/effects';
import { provideState } from '@ngrx/store';
import { setUpStore } from '@testing/store-test-bed';
import { EMPTY, Subject } from 'rxjs';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { PersonalAgendaPageActions as Page } from './personal-agenda.actions';
import { PersonalAgendaEffects } from './personal-agenda.effects';
import { personalAgendaFeature } from './personal-agenda.reducer';

const may = (day: number, hour = 0) => new Date(2030, 4, day, hour);
const dayRequest = (day: number) => `start__gte=${may(day).toISOString()}&start__lte=${may(day + 1).toISOString()}`;

const notifications$ = new Subject<{ event_type: string }>();
const getPrivateEventStream = (name: string) => (name === 'notification_created' ? notifications$ : EMPTY);

function openPage(dates: string[], activeDate?: string) {
  const store = setUpStore(provideState(personalAgendaFeature), provideEffects(PersonalAgendaEffects), {
    provide: AblyMessagingService,
    useValue: { getPrivateEventStream },
  });
  store.dispatch(Page.enterPage({ activeDate }));
  store.respond('/scheduled-items/dates/', dates);
  return { ...store, page: () => store.read(personalAgendaFeature.selectPersonalAgendaState) };
}

beforeEach(() => void vi.useFakeTimers({ now: may(10, 12) }));
afterEach(() => vi.useRealTimers());

it.each([
  ['today', ['2030-05-11', '2030-05-10', '2030-05-09'], undefined, 10],
  ['the next day with items', ['never', '2030-05-09', may(12, 9).toISOString()], undefined, 12],
  ['the first day if all days are over', ['2030-05-03', '2030-05-02'], undefined, 2],
  ['the day in the URL, even if it has no items', ['2030-05-10'], '2030-05-20', 20],
  ['today if the URL contains an invalid date', ['2030-05-10'], '7', 10],
])('opens on %s', (_, dates, activeDate, expected) => {
  const { respond, page } = openPage(dates, activeDate);
  respond(dayRequest(expected), []);
  expect(page()).toMatchObject({ status: 'loaded', currentDate: +may(expected) });
});

it('opens on today without requesting items if nothing is scheduled', () => {
  expect(openPage([]).page()).toMatchObject({ status: 'loaded', day: { date: +may(10), items: [] } });
});

it('shows the day selected last, without the items that start at the next midnight', () => {
  const { dispatch, respond, requests, page } = openPage([]);
  for (const day of [11, 12]) dispatch(Page.getSessionsForDate({ date: +may(day) }));
  const late = { start: may(12, 23).toISOString() };
  const midnight = { start: may(13).toISOString() };
  respond(dayRequest(12), [late, midnight]);
  expect(page().day?.items).toEqual([late]);
  expect(requests(dayRequest(11))).toEqual([]);
});

it('reloads when a meeting changes, but not when a meeting starts', () => {
  const { requests } = openPage([]);
  const countRequestsAfter = (...events: string[]) => {
    for (const event of events) notifications$.next({ event_type: `pvbookings_${event}` });
    vi.advanceTimersByTime(500);
    return requests('/scheduled-items/dates/').length;
  };
  expect(countRequestsAfter('meeting_started', 'invite_sent')).toBe(0);
  expect(countRequestsAfter('meeting_updated')).toBe(1);
});
