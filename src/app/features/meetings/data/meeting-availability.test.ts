import { globalSettingsFeature } from '@core/app/global-settings/global-settings.reducer';
import { initialiseSidebar } from '@features/meetings/data/meeting-sidebar.action';
import { provideEffects } from '@ngrx/effects';
import { provideState } from '@ngrx/store';
import { setUpStore } from '@testing/store-test-bed';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { MeetingAvailabilityEffects } from './meeting-availability.effects';
import { MeetingBookingActions as Actions, MeetingBookingPageActions as PageActions } from './meeting-booking.actions';
import { meetingBookingFeature } from './meeting-booking.reducer';
import { MeetingBookingSelectors } from './meeting-booking.selectors';

const NINE = { start: '09:00', end: '09:10', label: '' };

beforeEach(() => void vi.useFakeTimers({ now: new Date('2026-06-10T08:00') }));
afterEach(() => void vi.useRealTimers());

it.each([
  ['2026-06-11', 0],
  ['2026-06-10', 1],
])('finishes a save after the page is left, and keeps the new changes on %s unsaved', (nextDay, reloadCount) => {
  const { respond, dispatch, read, request, requests } = setUpStore(
    provideState(meetingBookingFeature),
    provideState(globalSettingsFeature),
    provideEffects(MeetingAvailabilityEffects),
  );
  const slots = (date: string) => [
    { start: `${date}T00:00`, end: `${date}T10:00`, free: true },
    { start: `${date}T10:00`, end: `${date}T11:00`, free: false },
    { start: `${date}T11:00`, end: `${date}T23:59`, free: true },
  ];
  dispatch(initialiseSidebar());
  respond('/slots/', []);
  dispatch(Actions.updateStoredAvailability({ segments: [{ ...NINE, state: 'not-selected' }] }));
  dispatch(Actions.persistSavedAvailability());
  dispatch(PageActions.leavePage());
  respond('/slots/', slots('2026-06-10'));
  const save = request('/slots/');

  vi.setSystemTime(new Date(`${nextDay}T08:00`));
  dispatch(initialiseSidebar());
  respond('/slots/', slots(nextDay));
  dispatch(Actions.updateStoredAvailability({ segments: [{ ...NINE, state: 'selected' }] }));
  const shown = read(MeetingBookingSelectors.selectAvailabilityView);
  save.flush(null);
  expect(save.request.body).toEqual(
    ['09:00 09:10', '10:00 11:00'].map((range) => {
      const [start = '', end = ''] = range.split(' ').map((time) => new Date(`2026-06-10T${time}`).toISOString());
      return { start, end, free: false };
    }),
  );
  const reads = requests('/slots/');
  expect(reads).toHaveLength(reloadCount);
  for (const again of reads) again.flush(slots(nextDay));
  expect(read(MeetingBookingSelectors.selectAvailabilityView)).toEqual(shown);
  dispatch(Actions.persistSavedAvailability());
  expect(requests('/slots/')).toHaveLength(1);
});
