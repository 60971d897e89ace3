import type { AppSettings } from '@core/app/app-settings.model';
import type { AuthenticatedPerson } from '@core/authentication/authentication.model';
import { expect, test } from 'vitest';
import { visibleRightSidebarItems, type RightSidebarData } from './sidebar-right-entries';

interface Case extends Partial<Omit<RightSidebarData, 'settings' | 'person'>> {
  settings?: Partial<AppSettings>;
  person?: Partial<AuthenticatedPerson>;
}

function entriesFor({ settings, person, ...rest }: Case): string[] {
  return visibleRightSidebarItems({
    settings: { languages: [{ language_code: 'en', title: 'English' }], ...settings } as AppSettings,
    person: person as AuthenticatedPerson | undefined,
    badgeVisible: true,
    canInstall: false,
    isRunningInContainer: false,
    isIos: false,
    ...rest,
  }).map(({ className }) => className);
}

test.each<[Case, string[]]>([
  [{ settings: { badges_enabled: true, mbookings_enabled: true } }, ['login', 'cookie-consent']],
  [{ isIos: true, isRunningInContainer: true }, ['login', 'container', 'cookie-notice']],
  [{ person: {} }, ['schedule', 'notes', 'surveys', 'profile', 'account', 'cookie-consent', 'log-out']],
])('the user menu for %j has the entries %j', (given, expected) => {
  expect(entriesFor(given)).toEqual(expected);
});

const mayMeet = { meeting_booking_enabled: true, meeting_booking_allowed: true };

test.each<[Case, string[]]>([
  [{ settings: { badges_enabled: true } }, ['badge-contacts', 'badge']],
  [{ settings: { badges_enabled: true }, badgeVisible: false }, ['badge-contacts']],
  [{ settings: { mbookings_enabled: true }, person: mayMeet }, ['meetings']],
  [{ settings: { mbookings_enabled: true }, person: { ...mayMeet, meeting_booking_allowed: false } }, []],
  [{ person: mayMeet }, []],
  [{ person: { business_cards_enabled: true, can_exchange_business_cards: true } }, ['business-cards']],
  [{ person: { business_cards_enabled: true } }, []],
])('for a logged-in user, %j adds the entries %j', (given, expected) => {
  const always = entriesFor({ person: {} });
  expect(entriesFor({ person: {}, ...given }).filter((entry) => !always.includes(entry))).toEqual(expected);
});
