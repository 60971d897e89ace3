import { DeviceLoginEffects } from '@core/authentication/device-login.effects';
import { PresenceEffects } from '@core/presence/presence.effects';
import { RealtimeEffects } from '@core/realtime/realtime.effects';
import { AlertAnnouncementsEffects } from '@features/alerts/data/alert-announcements.effects';
import { AlertsEffects } from '@features/alerts/data/alerts.effects';
import { BusinessCardsEffects } from '@features/business-cards/data/business-cards.effects';
import { ChatDetailEffects } from '@features/chat/data/chat-detail.effects';
import { ChatPopupEffects } from '@features/chat/data/chat-popup.effects';
import { ChatEffects } from '@features/chat/data/chat.effects';
import { PeopleCallEffects } from '@features/people/data/people-call.effects';
import { VideoCallEffects } from '@features/video-calls/data/video-call.effects';

/** What goes on behind every page, but is not needed to draw one. They see each action in this order. */
export const LATER_EFFECTS = [
  DeviceLoginEffects,
  RealtimeEffects,
  PresenceEffects,
  AlertsEffects,
  AlertAnnouncementsEffects,
  BusinessCardsEffects,
  ChatEffects,
  ChatDetailEffects,
  ChatPopupEffects,
  PeopleCallEffects,
  VideoCallEffects,
];
