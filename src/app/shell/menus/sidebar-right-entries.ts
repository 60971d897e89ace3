import type { AppSettings } from '@core/app/app-settings.model';
import type { AuthenticatedPerson } from '@core/authentication/authentication.model';
import type { RightSidebarItem } from '@core/navigation/menus/navigation.model';
import { USER_ROUTE_PATHS as PAGES } from '@core/routing/route-paths';

/** The data that decides which entries the user menu has. */
export interface RightSidebarData {
  settings: AppSettings | undefined;
  person: AuthenticatedPerson | null | undefined;
  /** Whether the event's visibility rules allow badges. */
  badgeVisible: boolean;
  canInstall: boolean;
  isRunningInContainer: boolean;
  /** Whether this is the native iOS app, where iOS itself asks for consent to tracking. */
  isIos: boolean;
}

interface Entry extends RightSidebarItem {
  show: (data: RightSidebarData) => unknown;
  /** The page below `/{app}/user/` that a tap opens. */
  userPage?: string;
}

const isAuthed = ({ person }: RightSidebarData) => person;
const badgesEnabled = ({ person, settings }: RightSidebarData) => person && settings?.badges_enabled;

// prettier-ignore
export const RIGHT_SIDEBAR_ENTRIES: Entry[] = [
  { className: 'schedule', icon: 'today', translateKey: 'APP_SIDEBAR_RIGHT_MY_SCHEDULE', userPage: PAGES.personalAgenda,
    show: isAuthed },
  { className: 'notes', icon: 'bookmark', translateKey: 'APP_SIDEBAR_RIGHT_NOTES', userPage: PAGES.notes,
    show: isAuthed },
  { className: 'meetings', icon: 'groups', translateKey: 'APP_SIDEBAR_RIGHT_MEETINGS', userPage: PAGES.meetings,
    show: ({ settings, person }) => settings?.mbookings_enabled && person?.meeting_booking_enabled && person.meeting_booking_allowed },
  { className: 'business-cards', icon: 'recent_actors', translateKey: 'APP_SIDEBAR_RIGHT_BUSINESS_CARDS', userPage: PAGES.businessCards,
    show: ({ person }) => person?.business_cards_enabled && person.can_exchange_business_cards },
  { className: 'badge-contacts', icon: 'badge', translateKey: 'APP_SIDEBAR_RIGHT_BADGE_CONTACTS', userPage: PAGES.badgeContacts,
    show: badgesEnabled },
  { className: 'surveys', icon: 'list', translateKey: 'APP_SIDEBAR_RIGHT_MY_SURVEYS', userPage: PAGES.surveys,
    show: isAuthed },
  { className: 'badge', icon: 'qr_code_2', translateKey: 'APP_SIDEBAR_RIGHT_MY_BADGE', userPage: PAGES.badge,
    show: (data) => badgesEnabled(data) && data.badgeVisible },
  { className: 'login', icon: 'person', translateKey: 'APP_SIDEBAR_RIGHT_LOGIN',
    show: ({ person }) => !person },
  { className: 'profile', icon: 'person', translateKey: 'APP_SIDEBAR_RIGHT_MY_PROFILE', userPage: PAGES.profile,
    show: isAuthed },
  { className: 'install', icon: 'download', translateKey: 'APP_SIDEBAR_RIGHT_INSTALL',
    show: ({ canInstall }) => canInstall },
  { className: 'account', icon: 'settings', translateKey: 'APP_SIDEBAR_RIGHT_ACCOUNT', userPage: PAGES.account,
    show: isAuthed },
  { className: 'container', icon: 'apps', translateKey: 'APP_SIDEBAR_RIGHT_CONTAINER',
    show: ({ isRunningInContainer }) => isRunningInContainer },
  { className: 'language', icon: '', translateKey: 'APP_SIDEBAR_RIGHT_CHANGE_LANGUAGE',
    show: ({ settings }) => settings && settings.languages.length > 1 },
  { className: 'cookie-consent', icon: 'policy', translateKey: 'APP_SIDEBAR_RIGHT_COOKIE_CONSENT',
    show: ({ isIos }) => !isIos },
  { className: 'cookie-notice', icon: 'policy', translateKey: 'APP_SIDEBAR_RIGHT_COOKIE_NOTICE',
    show: ({ isIos }) => isIos },
  { className: 'log-out', icon: 'exit_to_app', translateKey: 'APP_SIDEBAR_RIGHT_LOGOUT',
    show: isAuthed },
];

/** Returns the visible entries without their functions, because the store must not contain functions. */
export function visibleRightSidebarItems(data: RightSidebarData): RightSidebarItem[] {
  return RIGHT_SIDEBAR_ENTRIES.filter(({ show }) => show(data)).map(({ className, icon, translateKey }) => ({
    className,
    icon,
    translateKey,
  }));
}
