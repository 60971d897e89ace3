import type { Routes } from '@angular/router';
import { MODULE_ROUTE_PATHS, MODULE_SUBPAGE_PATHS } from '@core/routing/route-paths';
import { lazyPage } from './lazy-page';

/** The pages at `/{app}/modules/{moduleId}/…`, in alphabetical order. Their title is the module's name. */
export const MODULE_ROUTES: Routes = [
  lazyPage(MODULE_ROUTE_PATHS.abstracts, () =>
    import('@features/media/abstracts/abstracts.routes').then((m) => m.ABSTRACTS_ROUTES),
  ),
  // Must stay above the agenda. Otherwise, the router would also load the agenda's code to open a session.
  lazyPage(MODULE_SUBPAGE_PATHS.session, () =>
    import('@features/session/session.routes').then((m) => m.SESSION_ROUTES),
  ),
  lazyPage(MODULE_ROUTE_PATHS.agenda, () => import('@features/agenda/agenda.routes').then((m) => m.AGENDA_ROUTES)),
  lazyPage(MODULE_ROUTE_PATHS.challenge, () =>
    import('@features/gamification/gamification.routes').then((m) => m.GAMIFICATION_ROUTES),
  ),
  lazyPage(MODULE_ROUTE_PATHS.companies, () =>
    import('@features/companies/companies-list.routes').then((m) => m.COMPANIES_LIST_ROUTES),
  ),
  lazyPage(MODULE_ROUTE_PATHS.document, () =>
    import('@features/media/documents/documents.routes').then((m) => m.DOCUMENTS_ROUTES),
  ),
  lazyPage(MODULE_ROUTE_PATHS.feed, () =>
    import('@features/activity-feed/activity-feed.routes').then((m) => m.ACTIVITY_FEED_ROUTES),
  ),
  lazyPage(MODULE_ROUTE_PATHS.html, () => import('@features/content/html/html.routes').then((m) => m.HTML_ROUTES)),
  lazyPage(MODULE_ROUTE_PATHS.iframe, () =>
    import('@features/content/iframe/iframe.routes').then((m) => m.IFRAME_ROUTES),
  ),
  { path: MODULE_ROUTE_PATHS.infobooth, redirectTo: MODULE_ROUTE_PATHS.infoPage },
  lazyPage(MODULE_ROUTE_PATHS.infoPage, () =>
    import('@features/content/info-pages/info-pages.routes').then((m) => m.INFO_PAGE_LIST_ROUTES),
  ),
  lazyPage(MODULE_ROUTE_PATHS.livepolling, () =>
    import('@features/engagement/polls/polls.routes').then((m) => m.LIVE_POLLING_MODULE_ROUTES),
  ),
  lazyPage(MODULE_ROUTE_PATHS.livestream, () =>
    import('@features/media/live-stream/live-stream.routes').then((m) => m.LIVE_STREAM_MODULE_ROUTES),
  ),
  lazyPage(MODULE_ROUTE_PATHS.map, () => import('@features/maps/map-list.routes').then((m) => m.MAP_LIST_ROUTES)),
  lazyPage(MODULE_ROUTE_PATHS.people, () =>
    import('@features/people/people-list.routes').then((m) => m.PEOPLE_LIST_ROUTES),
  ),
  lazyPage(MODULE_ROUTE_PATHS.portal, () => import('../portal/portal.routes').then((m) => m.PORTAL_ROUTES)),
  lazyPage(MODULE_ROUTE_PATHS.qanda, () =>
    import('@features/engagement/qanda/qanda.routes').then((m) => m.QANDA_MODULE_ROUTES),
  ),
  lazyPage(MODULE_ROUTE_PATHS.rondelo, () =>
    import('@features/video-calls/rooms/rooms.routes').then((m) => m.ROOMS_ROUTES),
  ),
  lazyPage(MODULE_ROUTE_PATHS.socialmedia, () =>
    import('@features/content/social-media/social-media.routes').then((m) => m.SOCIAL_MEDIA_ROUTES),
  ),
  lazyPage(MODULE_ROUTE_PATHS.survey, () =>
    import('@features/engagement/surveys/surveys.routes').then((m) => m.SURVEY_MODULE_ROUTES),
  ),
  lazyPage(MODULE_ROUTE_PATHS.videolibrary, () =>
    import('@features/media/video/video-library.routes').then((m) => m.VIDEO_LIBRARY_ROUTES),
  ),
  lazyPage(MODULE_ROUTE_PATHS.widget, () =>
    import('@features/content/widgets/widgets.routes').then((m) => m.WIDGET_ROUTES),
  ),
];
