import type { Routes } from '@angular/router';
import { authenticatedGuard } from '@core/authentication/authenticated.guard';
import { meetingBookingGuard } from '@core/routing/feature.guards';
import { USER_ROUTE_PATHS } from '@core/routing/route-paths';
import { lazyPage } from './lazy-page';

/** The pages at `/{app}/user/…`. Sorted, a `lazyPage` a line. */
// prettier-ignore
export const USER_ROUTES: Routes = [
  lazyPage(USER_ROUTE_PATHS.account, () => import('@features/account/account.routes').then((m) => m.USER_ACCOUNT_ROUTES), { title: { static: 'PAGE_TITLE_ACCOUNT' }, guards: [authenticatedGuard] }),
  lazyPage(USER_ROUTE_PATHS.notes, () => import('@features/notes/notes.routes').then((m) => m.USER_NOTES_ROUTES), { title: { static: 'PAGE_TITLE_NOTES' }, guards: [authenticatedGuard] }),
  lazyPage(USER_ROUTE_PATHS.meetings, () => import('@features/meetings/meetings.routes').then((m) => m.MEETING_BOOKING_ROUTES), { title: { static: 'PAGE_TITLE_MEETINGS' }, guards: [authenticatedGuard, meetingBookingGuard], focus: false }),
  lazyPage(USER_ROUTE_PATHS.personalAgenda, () => import('@features/agenda/personal-agenda/personal-agenda.routes').then((m) => m.PERSONAL_AGENDA_ROUTES), { title: { static: 'PAGE_TITLE_PERSONAL_AGENDA' }, guards: [authenticatedGuard] }),
  lazyPage(USER_ROUTE_PATHS.profile, () => import('@features/account/account.routes').then((m) => m.USER_PROFILE_ROUTES), { title: { static: 'PAGE_TITLE_MY_PROFILE' }, guards: [authenticatedGuard] }),
  lazyPage(USER_ROUTE_PATHS.surveys, () => import('@features/engagement/surveys/surveys.routes').then((m) => m.USER_SURVEYS_ROUTES), { title: { static: 'PAGE_TITLE_SURVEYS' } }),
];
