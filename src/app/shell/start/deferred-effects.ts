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
 * What goes on behind every page, but is not needed to draw one. They see each action in this order.
 *
 * They start seconds after the app, and then hear everything since its start at once (`startDeferredEffects`). By then
 * the state is that of today: "Login Success" may be followed by a logout that is still to be heard. So an effect that
 * joins this list asks the state whether its action still holds before it does anything, as `RealtimeEffects` asks for
 * the login before it joins the private channel. Nor may it answer an action that has to be answered in the same
 * moment.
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
