export interface RealtimeMessage {
  /** The same on all clients that receive the message. */
  id: string;
  /** "{topic}.{action}", such as "feedpost.update", or a name without a topic, such as "notification_created". */
  name: string;
  /** JSON text. */
  data: string;
}

/** A message to a single user, with its data parsed. */
export interface PrivateMessage<Data> extends Pick<RealtimeMessage, 'id'> {
  data: Data;
}

export const RealtimeEventTypeEnum = { Create: 'create', Update: 'update', Delete: 'delete', Sent: 'sent' } as const;

export type RealtimeEventType = (typeof RealtimeEventTypeEnum)[keyof typeof RealtimeEventTypeEnum];

/** A message about a record. `topic` and `action` are the two parts of `name`, and `data` is parsed. */
export interface TopicMessage<Data> {
  name: string;
  topic: string;
  action: RealtimeEventType;
  data: Data;
}

/** An invitation to a one-to-one video call. The name and the picture are the caller's. */
export interface IncomingCall {
  video_call_link: string;
  accept_call_endpoint: string;
  decline_call_endpoint: string;
  first_name: string;
  last_name: string;
  profile_picture: string | null;
}

export const MEETING_EVENTS = [
  'invite_sent',
  'invite_accepted',
  'invite_declined',
  'meeting_cancelled',
  'meeting_updated',
  'meeting_pending',
  'meeting_started',
  'update_accepted',
  'update_declined',
] as const;

export const BUSINESS_CARD_EVENTS = ['business_card_request_sent', 'business_card_request_accepted'] as const;

export type MeetingRealtimeEvent = (typeof MEETING_EVENTS)[number];
export type BusinessCardRealtimeEvent = (typeof BUSINESS_CARD_EVENTS)[number];

export interface NamedPerson {
  first_name?: string | null;
  last_name?: string | null;
}

export interface MeetingEvent {
  event_type: MeetingRealtimeEvent;
  sender?: NamedPerson | null;
  receiver?: NamedPerson | null;
}

export interface BusinessCardEvent {
  event_type: BusinessCardRealtimeEvent;
  request?: { card?: { profile?: NamedPerson | null } | null };
}
