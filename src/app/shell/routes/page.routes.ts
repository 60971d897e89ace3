import type { Routes } from '@angular/router';
import { authenticatedGuard } from '@core/authentication/authenticated.guard';
import { ROUTE_PATHS } from '@core/routing/route-paths';
import { lazyPage } from './lazy-page';

/** The pages at `/{app}/…`, in alphabetical order. */
export const PAGE_ROUTES: Routes = [
  lazyPage(
    ROUTE_PATHS.challenge,
    () => import('@features/gamification/gamification.routes').then((m) => m.CHALLENGE_ROUTES),
    { title: { fromSelector: 'challengeDetail' } },
  ),
  lazyPage(ROUTE_PATHS.chat, () => import('@features/chat/chat.routes').then((m) => m.CHAT_ROUTES), {
    title: { static: 'PAGE_TITLE_CHAT' },
    guards: [authenticatedGuard],
  }),
  lazyPage(ROUTE_PATHS.company, () => import('@features/companies/company.routes').then((m) => m.COMPANY_ROUTES), {
    title: { fromSelector: 'companyDetail' },
  }),
  { path: ROUTE_PATHS.infobooth, redirectTo: ROUTE_PATHS.infoPage },
  lazyPage(
    ROUTE_PATHS.infoPage,
    () => import('@features/content/info-pages/info-pages.routes').then((m) => m.INFO_PAGE_ROUTES),
    { title: { fromSelector: 'infoPageDetail' } },
  ),
  lazyPage(
    ROUTE_PATHS.livePoll,
    () => import('@features/engagement/polls/polls.routes').then((m) => m.LIVE_POLL_ROUTES),
    { title: { fromSelector: 'livePollDetail' } },
  ),
  lazyPage(ROUTE_PATHS.liveStream, () =>
    import('@features/media/live-stream/live-stream.routes').then((m) => m.LIVE_STREAM_ROUTES),
  ),
  lazyPage(ROUTE_PATHS.login, () => import('@features/auth/auth.routes').then((m) => m.LOGIN_ROUTES), {
    title: { static: 'PAGE_TITLE_LOGIN' },
    focus: false,
  }),
  lazyPage(ROUTE_PATHS.map, () => import('@features/maps/map.routes').then((m) => m.MAP_ROUTES), {
    title: { fromSelector: 'mapDetail' },
  }),
  lazyPage(ROUTE_PATHS.note, () => import('@features/notes/notes.routes').then((m) => m.NOTE_ROUTES), {
    title: { fromSelector: 'noteDetail' },
    guards: [authenticatedGuard],
  }),
  lazyPage(ROUTE_PATHS.passwordReset, () => import('@features/auth/auth.routes').then((m) => m.PASSWORD_RESET_ROUTES), {
    title: { static: 'PAGE_TITLE_RESET_PASSWORD' },
    focus: false,
  }),
  lazyPage(ROUTE_PATHS.person, () => import('@features/people/person.routes').then((m) => m.PERSON_ROUTES), {
    title: { fromSelector: 'peopleDetail' },
  }),
  lazyPage(ROUTE_PATHS.poll, () => import('@features/engagement/surveys/surveys.routes').then((m) => m.SURVEY_ROUTES), {
    title: { fromSelector: 'pollDetail' },
  }),
  lazyPage(ROUTE_PATHS.pwaInstall, () => import('../pwa/pwa-install.routes').then((m) => m.INSTALL_ROUTES), {
    title: { static: 'PAGE_TITLE_DOWNLOAD' },
  }),
  lazyPage(ROUTE_PATHS.qanda, () => import('@features/engagement/qanda/qanda.routes').then((m) => m.QANDA_ROUTES), {
    title: { fromSelector: 'qandaDetail' },
  }),
  lazyPage(ROUTE_PATHS.response, () =>
    import('@features/gamification/gamification.routes').then((m) => m.CHALLENGE_RESPONSE_ROUTES),
  ),
  lazyPage(
    ROUTE_PATHS.session,
    () => import('@features/agenda/session-link.routes').then((m) => m.SESSION_LINK_ROUTES),
    { focus: false },
  ),
  lazyPage(ROUTE_PATHS.verifyEmail, () => import('@features/auth/auth.routes').then((m) => m.VERIFY_EMAIL_ROUTES), {
    title: { static: 'PAGE_TITLE_VERIFY_EMAIL' },
    focus: false,
  }),
];
