import { BrowserTranslationService } from '@core/app/i18n/browser-translation.service';
import { PresenceEffects } from '@core/data/presence/presence.effects';
import { RealtimeEffects } from '@core/data/realtime/realtime.effects';
import { RowFocusService } from '@core/interaction/row-focus.service';
import { AlertAnnouncementsEffects } from '@features/alerts/data/alert-announcements.effects';
import { AlertsEffects } from '@features/alerts/data/alerts.effects';
import { DeviceLoginEffects } from '@features/auth/data/authentication/device-login.effects';
import { BusinessCardsEffects } from '@features/business-cards/data/business-cards.effects';
import { ChatDetailEffects } from '@features/chat/data/chat-detail.effects';
import { ChatPopupEffects } from '@features/chat/data/chat-popup.effects';
import { ChatEffects } from '@features/chat/data/chat.effects';
import { PeopleCallEffects } from '@features/people/data/people-call.effects';
import { VideoCallEffects } from '@features/video-calls/data/video-call.effects';
import { RightSidebarEffects } from '../menus/right-sidebar.effects';
import { TimeZoneReloadService } from '../reload/time-zone-reload.service';
import { SessionPreloadService } from './session-preload.service';

/**
 * The effects that run on every page, but aren't needed to render the first one. They get each action in this order.
 *
 * They start seconds after the app, and then get all earlier actions in quick succession (`startDeferredEffects`). By
 * then, the state may be newer than an action: "Login Success" may have been followed by a logout. So an effect in this
 * list must first check in the state whether the action still applies. For example, `RealtimeEffects` joins the private
 * channel only if the user is still logged in. An effect that must react to an action immediately can't be in this
 * list.
 */
export const DEFERRED_EFFECTS = [
  DeviceLoginEffects,
  RightSidebarEffects,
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
  RowFocusService,
  TimeZoneReloadService,
  BrowserTranslationService,
  SessionPreloadService,
];
