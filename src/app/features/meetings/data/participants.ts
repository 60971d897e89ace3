import type { MeetingInvitee, MeetingRecord } from './meeting.model';
import { MeetingResponseEnum } from './meeting.wire';

export function isOrganiser(meeting: MeetingRecord, personId: number | undefined): boolean {
  return String(personId) === meeting.owner_id;
}

export function inviteesExcept(viewingAs: number | undefined, users: readonly MeetingInvitee[]): MeetingInvitee[] {
  return users.filter(({ id }) => id !== viewingAs);
}

/** Returns the other person in a meeting of two. */
export function counterpartOf({ invited_users }: MeetingRecord, viewingAs: number | undefined) {
  return invited_users.length === 2 ? inviteesExcept(viewingAs, invited_users)[0] : undefined;
}

/** The icon for a person's response to the invitation. */
export function getUserIcon({ meeting_booking_allowed, response }: MeetingInvitee) {
  if (!meeting_booking_allowed)
    return { name: 'help_outline', tooltip: 'MEETING_ERROR_PERSON_UNAVAILABLE', color: undefined };
  switch (response) {
    case MeetingResponseEnum.Accepted:
      return { name: 'check_circle', tooltip: 'MEETING_NOTIFICATION_INVITE_ACCEPTED_TITLE', color: 'success' } as const;
    case MeetingResponseEnum.Rejected:
      return { name: 'cancel', tooltip: 'MEETING_NOTIFICATION_INVITE_DECLINED_TITLE', color: 'warn' } as const;
    default:
      return { name: 'help_outline', tooltip: 'MEETING_INVITE_RECEIVED', color: 'info' } as const;
  }
}
