import { newMeeting } from '@testing/meetings';
import { expect, it } from 'vitest';
import { pendingMenu, upcomingMenu } from './meeting-menus';

const deserted = newMeeting({
  invited_users: newMeeting().invited_users.map((user) => ({ ...user, meeting_booking_allowed: user.id === 1 })),
});

// prettier-ignore
it.each([
  ['an organiser', upcomingMenu, newMeeting(), 1, 'editMeeting cancelMeeting'],
  ['the only guest', upcomingMenu, newMeeting(), 2, 'cancelMeeting'],
  ['one of several guests', upcomingMenu, newMeeting({}, [1, 2, 3]), 2, ''],
  ['the organiser of an occurrence', upcomingMenu, newMeeting({ recurrence_parent_id: 4 }), 1, 'editMeeting editSeries cancelMeeting cancelSeries'],
  ['a guest of a record with only a pattern', upcomingMenu, newMeeting({ recurrence_pattern: '* * 3' }), 2, 'declineOccurrence declineSeries'],
  ['the sender of a series', pendingMenu, newMeeting({ is_recurring: true }), 1, 'editMeeting cancelMeeting'],
  ['a sender whose guests have all left', pendingMenu, deserted, 1, 'cancelMeeting'],
])('returns the menu items for %s', (_, menuOf, meeting, viewer, expected) => {
  const commands: string[] = [];
  for (const item of menuOf(meeting, viewer, (command: string) => commands.push(command))) item.action();
  expect(commands.join(' ')).toBe(expected);
});
