import type { BusinessCardRealtimeEvent, MeetingRealtimeEvent } from '@core/api/models/realtime.model';
import { NavigationActions } from '@core/routing/navigation.actions';
import { ROUTE_PATHS, USER_ROUTE_PATHS } from '@core/routing/route-paths';
import { DIGEST_NOTIFICATION_ID, NOTIFICATION_DURATION, type NotificationOptions } from './notification.model';

export const DIGEST_NOTIFICATION_OPTIONS: NotificationOptions = {
  id: DIGEST_NOTIFICATION_ID,
  title: 'ALERTS_DIGEST_TITLE',
  message: 'ALERTS_DIGEST_INFO',
  duration: NOTIFICATION_DURATION.persist,
  action: NavigationActions.goToAppPage({
    urlSegments: [ROUTE_PATHS.user, USER_ROUTE_PATHS.alerts],
    extras: { info: 'by tap' },
  }),
  actionAriaLabel: 'ALERTS_DIGEST_ARIA_LABEL',
};

const meeting = (title: string, message: string, initialTab = 'upcoming'): NotificationOptions => ({
  title,
  message,
  actionAriaLabel: 'MEETING_NOTIFICATION_ARIA_LABEL',
  action: NavigationActions.goToAppPage({
    urlSegments: [ROUTE_PATHS.user, USER_ROUTE_PATHS.meetings],
    extras: { info: 'by tap', queryParams: { initialTab } },
  }),
});

const amendedMeeting = meeting(
  'MEETING_NOTIFICATION_UPDATE_ACCEPTED_TITLE',
  'MEETING_NOTIFICATION_UPDATE_ACCEPTED_MESSAGE',
);

export const MEETING_NOTIFICATION_OPTIONS: Record<MeetingRealtimeEvent, NotificationOptions> = {
  invite_sent: meeting(
    'MEETING_NOTIFICATION_INVITE_SENT_TITLE',
    'MEETING_NOTIFICATION_INVITE_SENT_MESSAGE',
    'requests',
  ),
  invite_accepted: meeting(
    'MEETING_NOTIFICATION_INVITE_ACCEPTED_TITLE',
    'MEETING_NOTIFICATION_INVITE_ACCEPTED_MESSAGE',
  ),
  invite_declined: meeting(
    'MEETING_NOTIFICATION_INVITE_DECLINED_TITLE',
    'MEETING_NOTIFICATION_INVITE_DECLINED_MESSAGE',
  ),
  meeting_cancelled: meeting('MEETING_NOTIFICATION_CANCELLED_TITLE', 'MEETING_NOTIFICATION_CANCELLED_MESSAGE'),
  meeting_updated: amendedMeeting,
  meeting_pending: meeting('MEETING_NOTIFICATION_PENDING_TITLE', 'MEETING_NOTIFICATION_PENDING_MESSAGE'),
  meeting_started: meeting('MEETING_NOTIFICATION_STARTING_TITLE', 'MEETING_NOTIFICATION_STARTING_MESSAGE'),
  update_accepted: amendedMeeting,
  update_declined: meeting(
    'MEETING_NOTIFICATION_UPDATE_DECLINED_TITLE',
    'MEETING_NOTIFICATION_UPDATE_DECLINED_MESSAGE',
  ),
};

const businessCard = (title: string, message: string): NotificationOptions => ({
  title,
  message,
  actionAriaLabel: 'BUSINESS_CARD_NOTIFICATION_ARIA_LABEL',
  action: NavigationActions.goToAppPage({
    urlSegments: [ROUTE_PATHS.user, USER_ROUTE_PATHS.businessCards],
    extras: { info: 'by tap' },
  }),
});

export const BUSINESS_CARD_NOTIFICATION_OPTIONS: Record<BusinessCardRealtimeEvent, NotificationOptions> = {
  business_card_request_sent: businessCard(
    'BUSINESS_CARD_NOTIFICATION_REQUEST_SENT_TITLE',
    'BUSINESS_CARD_NOTIFICATION_REQUEST_SENT_MESSAGE',
  ),
  business_card_request_accepted: businessCard(
    'BUSINESS_CARD_NOTIFICATION_REQUEST_ACCEPTED_TITLE',
    'BUSINESS_CARD_NOTIFICATION_REQUEST_ACCEPTED_MESSAGE',
  ),
};
