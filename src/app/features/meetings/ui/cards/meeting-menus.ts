import type { PopoverMenuItem } from '@shared/popover-menu/popover-menu.model';
import type { MeetingRecord } from '../../data/meeting.model';
import { isOrganiser, inviteesExcept } from '../../data/participants';
import { isRecurring } from '../../data/recurrence';

type Entry<Command> = [label: string, command: Command, shown: boolean];

function menu<Command>(entries: Entry<Command>[], run: (command: Command) => void): PopoverMenuItem[] {
  return entries.filter(([, , shown]) => shown).map(([label, command]) => ({ label, action: () => run(command) }));
}

/** In a meeting of two people, the guest can cancel it, too. */
const mayCancel = (meeting: MeetingRecord, viewingAs: number | undefined) =>
  isOrganiser(meeting, viewingAs) || meeting.invited_users.length <= 2;

type PendingCommand = 'editMeeting' | 'cancelMeeting';
type UpcomingCommand = PendingCommand | 'editSeries' | 'cancelSeries' | 'declineOccurrence' | 'declineSeries';

export function upcomingMenu(
  meeting: MeetingRecord,
  viewingAs: number | undefined,
  run: (command: UpcomingCommand) => void,
) {
  const organises = isOrganiser(meeting, viewingAs);
  const entries: Entry<UpcomingCommand>[] = isRecurring(meeting)
    ? [
        ['MEETINGS_EDIT_OCCURRENCE', 'editMeeting', organises],
        ['MEETINGS_EDIT_SERIES', 'editSeries', organises],
        ['MEETINGS_CANCEL_OCCURRENCE', 'cancelMeeting', organises],
        ['MEETINGS_CANCEL_SERIES', 'cancelSeries', organises],
        ['MEETINGS_DECLINE_OCCURRENCE', 'declineOccurrence', !organises],
        ['MEETINGS_DECLINE_SERIES', 'declineSeries', !organises],
      ]
    : [
        ['MEETINGS_EDIT_MEETING_BUTTON', 'editMeeting', organises],
        ['MEETINGS_CANCEL_MEETING', 'cancelMeeting', mayCancel(meeting, viewingAs)],
      ];
  return menu(entries, run);
}

/**
 * The menu for a sent request. A request for a recurring meeting covers the whole series, so it is edited and cancelled
 * like a single meeting.
 */
export function pendingMenu(
  meeting: MeetingRecord,
  viewingAs: number | undefined,
  run: (command: PendingCommand) => void,
) {
  const organises = isOrganiser(meeting, viewingAs);
  const hasBookableInvitee = inviteesExcept(viewingAs, meeting.invited_users).some(
    (user) => user.meeting_booking_allowed,
  );
  const entries: Entry<PendingCommand>[] = isRecurring(meeting)
    ? [
        ['MEETINGS_EDIT_SERIES', 'editMeeting', organises],
        ['MEETINGS_CANCEL_SERIES', 'cancelMeeting', organises],
      ]
    : [
        ['MEETINGS_EDIT_MEETING_BUTTON', 'editMeeting', hasBookableInvitee],
        ['MEETINGS_CANCEL_MEETING', 'cancelMeeting', mayCancel(meeting, viewingAs)],
      ];
  return menu(entries, run);
}
