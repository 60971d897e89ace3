import type { AuthenticatedPerson } from '@core/authentication/authentication.model';

export interface PrivacySettings {
  profileVisible: boolean;
  chatEnabled: boolean;
  acceptsVideoCalls: boolean;
  meetingBookingEnabled: boolean;
  businessCardsEnabled: boolean;
}

export function privacySettingsOf(person: AuthenticatedPerson): PrivacySettings {
  return {
    profileVisible: person.show_in_people_modules,
    chatEnabled: person.chat_enabled,
    acceptsVideoCalls: person.accepts_video_calls,
    meetingBookingEnabled: person.meeting_booking_enabled,
    businessCardsEnabled: person.business_cards_enabled,
  };
}

export function getProfileUpdate(settings: PrivacySettings): Partial<AuthenticatedPerson> {
  return {
    accepts_video_calls: settings.acceptsVideoCalls,
    chat_enabled: settings.chatEnabled,
    show_in_people_modules: settings.profileVisible,
    meeting_booking_enabled: settings.meetingBookingEnabled,
    business_cards_enabled: settings.businessCardsEnabled,
  };
}
