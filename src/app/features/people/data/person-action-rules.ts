import type { AppSettings } from '@core/app/app-settings.model';
import type { MeetingBookingConfig } from '@core/app/global-settings/meeting-booking-config.model';
import type { PersonFlags } from './person.model';

export interface PersonActionContext {
  /** The logged-in person. */
  me: PersonFlags | null | undefined;
  app: Pick<AppSettings, 'can_chat' | 'enable_delegate_video_calls' | 'mbookings_enabled'> | null | undefined;
  meetingConfig: Pick<MeetingBookingConfig, 'delegate_to_delegate'> | null | undefined;
  isExperimental: boolean;
}

export type AllowedActions = Record<'chat' | 'videoCall' | 'meeting' | 'businessCards', boolean>;

/**
 * Returns the actions that the user may use to contact a person. Allows none if the user isn't logged in, or if the
 * person is the user.
 */
export function allowedActions(
  person: PersonFlags | null | undefined,
  { me, app, meetingConfig, isExperimental }: PersonActionContext,
): AllowedActions {
  if (!me || !person || me.id === person.id) {
    return { chat: false, videoCall: false, meeting: false, businessCards: false };
  }
  const bothHave = (flag: keyof PersonFlags) => !!me[flag] && !!person[flag];
  return {
    chat: !!app?.can_chat && bothHave('chat_enabled'),
    // Doesn't check the user's own setting, because users can call others even if they accept no calls.
    videoCall: !!app?.enable_delegate_video_calls && !!person.accepts_video_calls,
    meeting:
      !!app?.mbookings_enabled &&
      !!meetingConfig?.delegate_to_delegate &&
      bothHave('meeting_booking_enabled') &&
      (isExperimental ? bothHave('meeting_booking_allowed') : !!me.meeting_booking_allowed),
    businessCards: bothHave('business_cards_enabled') && bothHave('can_exchange_business_cards'),
  };
}
