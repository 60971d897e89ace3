import type { Routes } from '@angular/router';
import { authenticatedGuard } from '@core/authentication/authenticated.guard';
import { USER_ROUTE_PATHS } from '@core/routing/route-paths';
import { badgesGuard, businessCardsGuard, meetingBookingGuard } from '../guards/feature.guards';
import { lazyPage } from './lazy-page';

/** The pages at `/{app}/user/…`, in alphabetical order. */
export const USER_ROUTES: Routes = [
  lazyPage(
    USER_ROUTE_PATHS.account,
    () => import('@features/account/account.routes').then((m) => m.USER_ACCOUNT_ROUTES),
    { title: { static: 'PAGE_TITLE_ACCOUNT' }, guards: [authenticatedGuard] },
  ),
  lazyPage(USER_ROUTE_PATHS.alerts, () => import('@features/alerts/alerts.routes').then((m) => m.ALERTS_ROUTES), {
    title: { static: 'PAGE_TITLE_ALERTS' },
    guards: [authenticatedGuard],
  }),
  lazyPage(
    USER_ROUTE_PATHS.badge,
    () => import('@features/business-cards/badges/badge.routes').then((m) => m.USER_BADGE_ROUTES),
    { title: { static: 'PAGE_TITLE_BADGE' }, guards: [authenticatedGuard, badgesGuard] },
  ),
  lazyPage(
    USER_ROUTE_PATHS.badgeContacts,
    () => import('@features/business-cards/badges/badge-contacts.routes').then((m) => m.USER_BADGE_CONTACTS_ROUTES),
    { title: { static: 'PAGE_TITLE_BADGE_CONTACTS' }, guards: [authenticatedGuard, badgesGuard] },
  ),
  lazyPage(
    USER_ROUTE_PATHS.businessCards,
    () => import('@features/business-cards/business-cards.routes').then((m) => m.USER_BUSINESS_CARDS_ROUTES),
    { title: { static: 'PAGE_TITLE_BUSINESS_CARDS' }, guards: [authenticatedGuard, businessCardsGuard] },
  ),
  lazyPage(USER_ROUTE_PATHS.chat, () => import('@features/chat/chat.routes').then((m) => m.USER_CHAT_ROUTES), {
    title: { static: 'PAGE_TITLE_CHATS' },
    guards: [authenticatedGuard],
  }),
  lazyPage(
    USER_ROUTE_PATHS.meetings,
    () => import('@features/meetings/meetings.routes').then((m) => m.MEETING_BOOKING_ROUTES),
    { title: { static: 'PAGE_TITLE_MEETINGS' }, guards: [authenticatedGuard, meetingBookingGuard], focus: false },
  ),
  lazyPage(USER_ROUTE_PATHS.notes, () => import('@features/notes/notes.routes').then((m) => m.USER_NOTES_ROUTES), {
    title: { static: 'PAGE_TITLE_NOTES' },
    guards: [authenticatedGuard],
  }),
  lazyPage(
    USER_ROUTE_PATHS.personalAgenda,
    () => import('@features/agenda/personal-agenda/personal-agenda.routes').then((m) => m.PERSONAL_AGENDA_ROUTES),
    { title: { static: 'PAGE_TITLE_PERSONAL_AGENDA' }, guards: [authenticatedGuard] },
  ),
  lazyPage(
    USER_ROUTE_PATHS.profile,
    () => import('@features/account/account.routes').then((m) => m.USER_PROFILE_ROUTES),
    { title: { static: 'PAGE_TITLE_MY_PROFILE' }, guards: [authenticatedGuard] },
  ),
  lazyPage(
    USER_ROUTE_PATHS.surveys,
    () => import('@features/engagement/surveys/surveys.routes').then((m) => m.USER_SURVEYS_ROUTES),
    { title: { static: 'PAGE_TITLE_SURVEYS' } },
  ),
];
