import { TestBed } from '@angular/core/testing';
import { newMeeting } from '@testing/meetings';
import { setUpStore } from '@testing/store-test-bed';
import { beforeEach, expect, it } from 'vitest';
import { MeetingBookingPageActions } from '../data/meeting-booking.actions';
import type { MeetingRecord } from '../data/meeting.model';
import {
  formValuesOf,
  NEW_MEETING_DRAFT_ID,
  MeetingFormDrafts,
  type MeetingFormValues,
} from './meeting-form-drafts.service';

const MEETING = newMeeting({ subject: 'Pilot', location_id: 1 }, [1, 2, 3]);
const BEFORE = formValuesOf(MEETING, 1);
const [TOM, PRIYA] = BEFORE.people;
const NINE = '2026-06-11T09:00:00Z';
const TEN = '2026-06-11T10:00:00Z';

beforeEach(() => sessionStorage.clear());

// prettier-ignore
it.each<[string, Partial<MeetingFormValues>, Partial<MeetingRecord>, object]>([
  ['an unchanged field gets its latest value', { subject: 'Trial' }, { location_id: 3 }, { subject: 'Trial', location_id: 3 }],
  ['two new texts are joined', { subject: 'Trial' }, { subject: 'Test' }, { subject: 'Test / Trial' }],
  ['a choice made here is kept', { location_id: 2 }, { location_id: 3 }, { location_id: 2 }],
  ['a new time keeps its day', { time: { start: '15:00', end: '15:20' } }, { start: NINE, end: TEN }, { date: BEFORE.date, time: { start: '15:00', end: '15:20' } }],
  ['a person who was removed here stays removed', { people: [PRIYA].flatMap((person) => person ?? []) }, { invited_users: MEETING.invited_users.map((user) => ({ ...user, company: 'New' })) }, { people: [PRIYA] }],
  ['a person who was added elsewhere is added', { subject: 'Trial' }, newMeeting({}, [1, 2, 3, 4]), { people: [TOM, PRIYA, { id: 4 }] }],
])('after changes on another device, %s, even if merged twice', async (_, changes, changedElsewhere, expected) => {
  setUpStore();
  const drafts = TestBed.inject(MeetingFormDrafts);
  const latest = formValuesOf({ ...MEETING, ...changedElsewhere }, 1);
  drafts.set(5, { ...BEFORE, ...changes }, BEFORE);
  drafts.rebase(5, latest);
  await expect.poll(() => drafts.get(5), { timeout: 10_000 }).toMatchObject(expected);
  expect(drafts.rebase(5, latest)).toMatchObject(expected);
});

it('a saved invitation does not clear the form if the user has started one for somebody else', () => {
  const { dispatch } = setUpStore();
  const drafts = TestBed.inject(MeetingFormDrafts);
  const write = (subject: string, people: MeetingFormValues['people']) => {
    const content = { ...formValuesOf(), subject, people };
    drafts.set(NEW_MEETING_DRAFT_ID, content, formValuesOf());
    return content;
  };
  drafts.onSend(NEW_MEETING_DRAFT_ID, write('Pilot', BEFORE.people.slice(0, 1)));
  drafts.switchGuest({ personId: 3 });
  write('Trial', BEFORE.people.slice(1));
  dispatch(MeetingBookingPageActions.createMeetingSuccess());
  expect(drafts.get(NEW_MEETING_DRAFT_ID)?.subject).toBe('Trial');
  drafts.switchGuest({ personId: 2 });
  expect(drafts.get(NEW_MEETING_DRAFT_ID)).toBeUndefined();
});
