import { aMeeting } from '@testing/meetings';
import { expect, it } from 'vitest';
import { pendingMenu, upcomingMenu } from './meeting-menus';

const deserted = aMeeting({
  invited_users: aMeeting().invited_users.map((user) => ({ ...user, meeting_booking_allowed: user.id === 1 })),
});

// prettier-ignore
it.each([
  ['an organiser', upcomingMenu, aMeeting(), 1, 'editMeeting cancelMeeting'],
  ['the only guest', upcomingMenu, aMeeting(), 2, 'cancelMeeting'],
  ['one of several guests', upcomingMenu, aMeeting({}, [1, 2, 3]), 2, ''],
  ['the organiser of an occurrence', upcomingMenu, aMeeting({ recurrence_parent_id: 4 }), 1, 'editMeeting editSeries cancelMeeting cancelSeries'],
  ['a guest of a record with only a pattern', upcomingMenu, aMeeting({ recurrence_pattern: '* * 3' }), 2, 'declineOccurrence declineSeries'],
  ['the sender of a series', pendingMenu, aMeeting({ is_recurring: true }), 1, 'editMeeting cancelMeeting'],
  ['a sender whose guests have all left', pendingMenu, deserted, 1, 'cancelMeeting'],
])('the menu of %s', (_, menuOf, meeting, viewer, expected) => {
  const commands: string[] = [];
  for (const item of menuOf(meeting, viewer, (command: string) => commands.push(command))) item.action();
  expect(commands.join(' ')).toBe(expected);
});
