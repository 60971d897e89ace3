/** The URL segments of the pages inside an event. */
export const ROUTE_PATHS = {
  challenge: 'challenge',
  chat: 'chat',
  company: 'company',
  error404: '404',
  infoPage: 'info-page',
  livePoll: 'live-polling',
  liveStream: 'stream',
  login: 'login',
  map: 'map',
  module: 'modules',
  person: 'people',
  qanda: 'qanda',
  passwordReset: 'reset',
  session: 'session',
  poll: 'poll',
  response: 'response',
  user: 'user',
  verifyEmail: 'verify',
  note: 'note',
  infobooth: 'infobooth',
  pwaInstall: 'install',
  deeplinkNotification: 'deeplink-notification',
} as const;

export const ROUTE_PARAMS = {
  appName: 'appName',
  moduleId: 'moduleId',
  deeplinkNotificationId: 'deeplinkNotificationId',
} as const;

/** The URL segments of the pages outside events. */
export const ROOT_ROUTE_PATHS = {
  container: 'container',
  failedToLoad: 'failed-to-load',
  appReload: 'new-document',
} as const;

/** Segments under `/{app}/user/`. */
export const USER_ROUTE_PATHS = {
  alerts: 'alerts',
  profile: 'profile',
  personalAgenda: 'personal-agenda',
  notes: 'notes',
  chat: 'chat',
  surveys: 'surveys',
  account: 'account',
  badge: 'badge',
  badgeContacts: 'event-connections',
  businessCards: 'business-cards',
  meetings: 'meetings',
} as const;

/**
 * The URL segment of each module type. Direct links have none. `infoPage` isn't a type, but the path to which
 * `infobooth` redirects.
 */
export const MODULE_ROUTE_PATHS = {
  agenda: 'agenda',
  challenge: 'gamification',
  companies: 'companies',
  document: 'document',
  feed: 'feed',
  html: 'html',
  iframe: 'iframe',
  portal: 'portal',
  infoPage: 'info-page',
  infobooth: 'infobooth',
  livepolling: 'livepolling',
  livestream: 'live-stream',
  map: 'map',
  people: 'people',
  qanda: 'qanda',
  socialmedia: 'social-media',
  survey: 'survey',
  widget: 'widget',
  rondelo: 'rondelo',
  videolibrary: 'videolibrary',
  abstracts: 'abstracts',
} as const;

/** Pages below a module that load their own code. For them, `early.ts` doesn't prefetch the module's first requests. */
export const MODULE_SUBPAGE_PATHS = {
  session: `${MODULE_ROUTE_PATHS.agenda}/${ROUTE_PATHS.session}`,
} as const;

/** Query parameters that the meetings page reads. */
export const MEETING_BOOKING_QUERY_PARAMS = {
  personId: 'personId',
  companyId: 'companyId',
  initialTab: 'initialTab',
} as const;
