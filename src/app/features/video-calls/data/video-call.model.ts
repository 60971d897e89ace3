export const VideoCallEventEnum = {
  InviteToVideoCall: 'invite_to_video_call',
  VideoCallAccepted: 'video_call_accepted',
  VideoCallDeclined: 'video_call_declined',
} as const;

export type IncomingCallResponse = 'accept' | 'decline' | 'block';

export interface DeclineNotice {
  /** The id of the person who ended the call. */
  cancelled_by: number;
  first_name: string;
  last_name: string;
}
