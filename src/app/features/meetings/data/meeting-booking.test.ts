import { TestBed } from '@angular/core/testing';
import { globalSettingsFeature } from '@core/app/global-settings/global-settings.reducer';
import { AblyMessagingService } from '@core/data/realtime/ably-messaging.service';
import { DialogService } from '@core/overlays/dialogs/dialog.service';
import { VideoCallService } from '@features/video-calls/data/video-call.service';
import { provideEffects } from '@ngrx/effects';
import { provideState } from '@ngrx/store';
import { newMeeting } from '@testing/meetings';
import { setUpStore } from '@testing/store-test-bed';
import { of, Subject } from 'rxjs';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { MeetingBookingActions as Actions, MeetingBookingPageActions as PageActions } from './meeting-booking.actions';
import { MeetingBookingEffects } from './meeting-booking.effects';
import { meetingBookingFeature } from './meeting-booking.reducer';
import { MeetingBookingSelectors } from './meeting-booking.selectors';
import { MeetingCommandsEffects } from './meeting-commands.effects';
import { MeetingNotesService } from './meeting-notes.service';
import type { MeetingBody, MeetingCategory, UserMeetingBody } from './meeting.model';
import { MeetingService } from './meeting.service';

const BODY = { subject: 'Depot visit', is_recurring: false } as MeetingBody;
const ORIG_START = '2026-06-11T09:00:00Z';
const OCCURRENCE = newMeeting({ id: `4~${ORIG_START}`, recurrence_parent_id: 4, orig_start: ORIG_START });

beforeEach(() => {
  vi.useFakeTimers();
  sessionStorage.clear();
});
afterEach(() => void vi.useRealTimers());

function setUp() {
  const notifications$ = new Subject<{ event_type: string }>();
  const calls = { openNewWindow: vi.fn(), closeWindow: vi.fn(() => false), setUrl: vi.fn() };
  const store = setUpStore(
    provideState(meetingBookingFeature),
    provideState(globalSettingsFeature),
    provideEffects(MeetingBookingEffects, MeetingCommandsEffects),
    { provide: AblyMessagingService, useValue: { getPrivateEventStream: () => notifications$ } },
    { provide: DialogService, useValue: { showConfirm: () => of(true) } },
    { provide: VideoCallService, useValue: calls },
  );
  store.dispatch(PageActions.loadMeetingBookingConfig());
  for (const first of store.requests('status=')) first.flush([]);
  const load = (status: MeetingCategory, meetings: object[], total = meetings.length) => {
    store.dispatch(Actions.fetchMeetingList({ status }));
    vi.advanceTimersByTime(500);
    store.request(`status=${status}`).flush(meetings, { headers: { 'page-total': String(total) } });
  };
  const list = (status: MeetingCategory) => store.read(MeetingBookingSelectors.listView[status]);
  return { ...store, calls, list, load, notifications$, service: TestBed.inject(MeetingService) };
}

it('adds ids and location names, and hides a meeting without guests, but counts it when paging', () => {
  const { dispatch, list, load, request } = setUp();
  load('UPCOMING', [{ ...OCCURRENCE, id: undefined, is_recurring: true, location_id: 3 }, newMeeting({}, [1])], 5);
  expect(list('UPCOMING').meetings[0]?.location_name).toBeUndefined();
  dispatch(PageActions.getLocationsSuccess({ locations: [{ id: 3, name: 'Roof Terrace' }] }));
  expect(list('UPCOMING').meetings).toMatchObject([
    { id: OCCURRENCE.id, is_recurring: true, location_id: 3, location_name: 'Roof Terrace' },
  ]);

  dispatch(Actions.fetchMoreMeetings({ status: 'UPCOMING' }));
  const more = request('offset=2&recurring=true');
  load('UPCOMING', [], 0);
  expect(more.cancelled).toBe(true);
  expect(list('UPCOMING').loadingMore).toBe(false);
});

it('sorts upcoming meetings earliest first and completed ones latest first, whatever their time zones', () => {
  const { list, load, request } = setUp();
  const meetings = ['2026-06-10T09:00:00Z', '2026-06-10T10:30:00+02:00', '2026-06-10T10:00:00Z'].map((start, index) =>
    newMeeting({ id: index + 1, start }),
  );
  load('COMPLETED', meetings);
  load('UPCOMING', meetings.slice(0, 2), 12);
  // The app loads the whole list, because the next meeting may be on any page.
  request('limit=12&offset=0').flush(meetings, { headers: { 'page-total': '12' } });
  const ids = (status: MeetingCategory) => list(status).meetings.map(({ id }) => id);
  expect([ids('UPCOMING'), ids('COMPLETED')]).toEqual([
    [2, 1, 3],
    [3, 1, 2],
  ]);
});

it.each([
  [2, false],
  [3, true],
])('with two of %i meetings loaded, there are more to load: %s', (total, hasMore) => {
  const { list, load } = setUp();
  load('COMPLETED', [newMeeting({ id: 1 }), newMeeting({ id: 2 })], total);
  expect(list('COMPLETED').hasMore).toBe(hasMore);
});

it('keeps a page that is loaded while the list is reloading', () => {
  const { dispatch, list, load, request } = setUp();
  const meetings = (first: number, last: number) =>
    Array.from({ length: last - first + 1 }, (_, index) => newMeeting({ id: first + index }));
  const headers = { 'page-total': '12' };
  load('UPCOMING', meetings(1, 10), 12);
  vi.advanceTimersByTime(500);
  dispatch(Actions.fetchMeetingList({ status: 'UPCOMING' }));
  const reload = request('limit=10&offset=0');
  dispatch(Actions.fetchMoreMeetings({ status: 'UPCOMING' }));
  request('offset=10').flush(meetings(11, 12), { headers });
  reload.flush(meetings(1, 10), { headers });
  expect(list('UPCOMING').meetings).toHaveLength(12);
  request('limit=12&offset=0').flush(meetings(1, 12), { headers });
  expect(list('UPCOMING').meetings).toHaveLength(12);
});

it("reloads the lists when a meeting ends, and shows the server's version", () => {
  vi.setSystemTime('2026-06-10T09:10:00Z');
  const { list, load, request, requests } = setUp();
  load('UPCOMING', [newMeeting({ id: 1, end: '2026-06-10T09:00:00Z' }), newMeeting()]);
  vi.advanceTimersByTime(19 * 60_000);
  expect(requests('status=')).toEqual([]);
  vi.advanceTimersByTime(2 * 60_000);
  request('status=COMPLETED').flush([newMeeting()]);
  request('status=UPCOMING').flush([newMeeting({ id: 1 })]);
  expect(list('UPCOMING').meetings.map(({ id }) => id)).toEqual([1]);
});

it('lowers only the total of the list that contained the declined meeting', () => {
  const { respond, list, load, service } = setUp();
  load('RECEIVED', [newMeeting()]);
  load('UPCOMING', [OCCURRENCE], 12);
  service.declineMeeting(newMeeting());
  respond('/user_meetings/5/reject/');
  expect([list('RECEIVED').total, list('UPCOMING').total]).toEqual([0, 12]);
});

// prettier-ignore
it.each<[string, (service: MeetingService) => void, unknown]>([
  ['POST recurring/user_meetings/4/accept/', (service) => service.acceptMeeting(OCCURRENCE), { orig_start: ORIG_START }],
  ['POST user_meetings/4/reject/', (service) => service.declineSeries(OCCURRENCE), {}],
  ['DELETE meeting/5/', (service) => service.cancelSeries(newMeeting({ recurrence_pattern: '* * 3' }), 'UPCOMING'), null],
  ['PATCH meeting/5/', (service) => service.updateMeeting({ meeting: newMeeting({ is_recurring: true }), payload: BODY }), BODY],
  ['PATCH recurring/meeting/4/', (service) => service.updateMeeting({ meeting: OCCURRENCE, payload: BODY }), { subject: 'Depot visit', orig_start: ORIG_START }],
])('sends %s, once for a double tap', (call, command, body) => {
  const { request, service } = setUp();
  const [method, path = ''] = call.split(' ');
  command(service);
  command(service);
  expect(request(`/mbookings/${path}`).request).toMatchObject({ method, body });
});

it('can resend a rejected booking, and finishes a booking after the page is left', () => {
  const { respond, dispatch, respondWithError, request, requests, service, toasts } = setUp();
  const create = PageActions.createMeeting({ meeting: BODY, invitees: [2, 3] });
  dispatch(create);
  respondWithError('/mbookings/meetings/', 400);
  expect(service.isSending()).toBe(false);

  dispatch(create);
  dispatch(PageActions.leavePage());
  respond('/mbookings/meetings/', { id: 9 });
  const invitation = request('/meeting_invitees/9/');
  expect(invitation.request.body).toEqual(['2', '3']);
  invitation.flush({});
  expect(toasts()).toEqual(expect.arrayContaining(['MEETING_ERROR_GENERIC', 'MEETINGS_CREATE_SUCCESS']));
  vi.advanceTimersByTime(500);
  expect(requests('status=')).toEqual([]);
});

describe('a meeting whose booking is interrupted', () => {
  const STORED = newMeeting({ id: 9, subject: BODY.subject }, [1]);
  const { start, end, invite_message } = STORED;
  const REQUESTED = { ...BODY, start, end, invite_message };

  function book() {
    const bed = setUp();
    const send = (meeting: MeetingBody = REQUESTED) =>
      bed.dispatch(PageActions.createMeeting({ meeting, invitees: [2] }));
    const find = () => bed.respond('limit=50', [STORED]);
    send();
    return { ...bed, send, find };
  }

  it('gets its guests if only the first response was lost', () => {
    const { respond, find, respondWithError, toasts } = book();
    respondWithError('/mbookings/meetings/', 504);
    find();
    respond('/meeting_invitees/9/');
    expect(toasts()).toEqual(['MEETINGS_CREATE_SUCCESS']);
  });

  it.each([
    ['gets its guests', REQUESTED, 'POST', '/meeting_invitees/9/'],
    ['is cancelled before another meeting is created', { ...REQUESTED, subject: 'Another' }, 'DELETE', '/meeting/9/'],
  ])('%s if only the next attempt finds it', (_, next, method, path) => {
    const { respond, find, respondWithError, request, requests, send } = book();
    respondWithError('/mbookings/meetings/', 504);
    respond('limit=50', []);
    send(next);
    find();
    expect(requests('/mbookings/meetings/')).toEqual([]);
    expect(request(path).request.method).toBe(method);
  });

  it.each([
    ['is cancelled', 'if its invitations are rejected', 400, undefined],
    ['is cancelled', 'if the server has stored no guests', 502, STORED],
    ['is kept', 'if the server has stored its guests', 504, newMeeting({ id: 9 }, [1, 2])],
  ])('%s %s', (outcome, _, status, found) => {
    const { respond, respondWithError, request, requests, send, toasts } = book();
    respond('/mbookings/meetings/', { id: 9 });
    respondWithError('/meeting_invitees/9/', status);
    if (found) respond('/meeting/9/', found);
    if (outcome === 'is kept') {
      expect(requests('/meeting/9/')).toEqual([]);
      expect(toasts()).toEqual(['MEETINGS_CREATE_SUCCESS']);
      return;
    }
    const cancellation = request('/meeting/9/');
    expect(cancellation.request.method).toBe('DELETE');
    cancellation.flush(null);
    expect(toasts()).toEqual(['MEETING_ERROR_GENERIC']);
    send();
    expect(request('/mbookings/meetings/').request.method).toBe('POST');
  });
});

it("merges notes into another device's changes, and keeps them as a draft until they are saved", () => {
  const { respond, list, load, respondWithError, request, service } = setUp();
  const notes = TestBed.inject(MeetingNotesService);
  const shown = { ...OCCURRENCE, notes: 'Old' };
  load('UPCOMING', [shown]);
  const save = (changes: Partial<UserMeetingBody>) => {
    notes.edit(shown, changes);
    service.updateUserMeeting({ meeting: shown, payload: notes.get(shown), status: 'UPCOMING' });
  };
  const read = (stored: string) => respond('limit=50', [{ ...shown, notes: stored, tags: [{ id: 1, text: 'Press' }] }]);

  for (const tags of [[2], [2, 3]]) save({ tags });
  read('From the laptop');
  respondWithError('/recurring/user_meetings/4/');
  read('From the laptop, longer');
  const saved = request('/recurring/user_meetings/4/');
  const body = { notes: 'From the laptop, longer', tags: [1, 2, 3] };
  expect(saved.request.body).toEqual({ ...body, orig_start: ORIG_START });
  expect(notes.isUnsaved(shown)).toBe(true);

  // The user types more before the response arrives, and a reloaded list already contains the sent notes.
  notes.edit(shown, { notes: 'From the laptop, longer still' });
  notes.rebaseDrafts([{ ...shown, notes: body.notes, tags: body.tags.map((id) => ({ id, text: '' })) }]);
  saved.flush(null);
  expect(list('UPCOMING').meetings[0]?.notes).toBe(body.notes);
  expect(notes.get(shown)).toEqual({ ...body, notes: 'From the laptop, longer still' });
});

it('a notification reloads the lists that it concerns, as far as they were loaded', () => {
  const { load, notifications$, requests } = setUp();
  const meetings = Array.from({ length: 12 }, (_, index) => newMeeting({ id: index }));
  load('UPCOMING', meetings);
  for (const event_type of ['pvbookings_invite_sent', 'pvbookings_meeting_updated'])
    notifications$.next({ event_type });
  vi.advanceTimersByTime(500);
  expect(requests('status=').map(({ request }) => request.urlWithParams.replace(/^.*\?/, ''))).toEqual([
    'status=RECEIVED&limit=10&offset=0',
    'status=UPCOMING&limit=12&offset=0&recurring=true',
  ]);
});

it('reloads the lists if the user accepts a request that no longer exists', () => {
  const { load, respondWithError, requests, service, toasts } = setUp();
  load('RECEIVED', [newMeeting()]);
  vi.advanceTimersByTime(500);
  service.acceptMeeting(newMeeting());
  respondWithError('/user_meetings/5/accept/', 404);
  vi.advanceTimersByTime(500);
  expect(requests('status=RECEIVED')).toHaveLength(1);
  expect(toasts()).toEqual(['MEETING_NOTIFICATION_CANCELLED_TITLE']);
});

it.each([
  ['has succeeded if the meeting no longer exists', 404, 'MEETING_TOAST_CANCELLED', 0],
  ['has failed if the meeting still exists', 200, 'MEETING_ERROR_GENERIC', 1],
])('a cancellation whose response is lost %s', (_, status, toast, left) => {
  const { list, load, respondWithError, request, service, toasts } = setUp();
  load('UPCOMING', [newMeeting()]);
  service.cancelMeeting(newMeeting(), 'UPCOMING');
  respondWithError('/meeting/5/', 504);
  expect(toasts()).toEqual([]);
  const check = request('/meeting/5/');
  expect(check.request.method).toBe('GET');
  check.flush(newMeeting(), { status, statusText: 'Looked' });
  expect([toasts(), list('UPCOMING').meetings.length]).toEqual([[toast], left]);
});

it("opens the call's window during the tap, and closes it without a toast if the call fails", () => {
  const { calls, dispatch, respondWithError, toasts } = setUp();
  dispatch(PageActions.joinMeeting({ meeting: newMeeting({ virtual_platform: 'VBO' }) }));
  expect(calls.openNewWindow).toHaveBeenCalledOnce();
  respondWithError('/meeting/5/join/');
  expect(calls.closeWindow).toHaveBeenCalledOnce();

  dispatch(PageActions.joinMeeting({ meeting: newMeeting({ virtual_platform: 'SS' }) }));
  expect(toasts()).toEqual(['MEETING_ERROR_NO_SS_ID']);
});

it('joins the last tapped meeting, and reports a failed call if the window shows an earlier one', () => {
  const { respond, calls, dispatch, respondWithError, toasts } = setUp();
  const join = (id: number) =>
    dispatch(PageActions.joinMeeting({ meeting: newMeeting({ id, virtual_platform: 'VBO' }) }));
  join(5);
  join(6);
  respond('/meeting/6/join/', { video_call_link: 'https://meet.example/6' });
  respond('/meeting/5/join/', { video_call_link: 'https://meet.example/5' });
  expect(calls.setUrl.mock.calls).toEqual([['https://meet.example/6']]);

  calls.closeWindow.mockReturnValue(true);
  join(7);
  respondWithError('/meeting/7/join/');
  expect(toasts()).toEqual(['TOAST_WARN_MESSAGE_DEFAULT']);
});
