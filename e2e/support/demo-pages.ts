export interface DemoPage {
  /** Relative to the event's URL, unless it starts with "/". */
  path: string;
  /**
   * Text or a label that only the loaded page has. If it comes from the app's translation files, use the complete
   * English text, so that the tests can look up its Arabic translation.
   */
  shows: string;
  /** The text that visitors see instead of `shows`. */
  showsVisitors?: string;
  /** The text that the page shows after a failed load, if not the usual error message. */
  showsOnFailure?: string;
  /** The history state of a page that can't be opened by its URL alone. */
  state?: Record<string, string>;
  /** The text of an alert dialog that opens over the page. `expectDemoPageLoaded` closes this dialog. */
  alert?: string;
  /** Who can open the page. Attendees' pages redirect visitors to the login page. */
  only?: 'attendees' | 'visitors';
}

export const demoPagePath = ({ path }: DemoPage, event: string) => (path.startsWith('/') ? path : `/${event}/${path}`);

/**
 * At least one URL for each page of the route table, with the content that Maya sees there. `app.routes.test.ts` fails
 * if a page is missing.
 */
// prettier-ignore
export const DEMO_PAGES: DemoPage[] = [
  { path: 'modules/1/html', shows: 'Let’s build cities worth living in' },
  { path: 'modules/2/agenda/list', shows: 'The fifteen-minute neighbourhood' },
  { path: 'modules/2/agenda/session/102', shows: 'The century of the city' },
  { path: 'modules/2/agenda/session/203', shows: 'How three capitals took back their centres' },
  { path: 'modules/3/people', shows: 'Mateo Álvarez' },
  { path: 'modules/4/people', shows: 'Atlas Urban Lab' },
  { path: 'modules/5/companies/list', shows: 'Brightgrid Energy' },
  { path: 'modules/5/companies/group/c0000000-0000-4000-8000-000000000002', shows: 'Veloway' },
  { path: 'modules/6/feed', shows: 'Standing room only' },
  { path: 'modules/6/feed/2', shows: 'Pilot in paint' },
  { path: 'modules/7/qanda', shows: 'Ask the mayors' },
  { path: 'modules/8/livepolling', shows: 'There are currently no linked polls' },
  { path: 'modules/9/survey', shows: 'Closing dinner' },
  { path: 'modules/10/gamification/incomplete', shows: 'Solve the harbour riddle' },
  { path: 'modules/10/gamification/complete', shows: 'Check in at the welcome desk', showsVisitors: "You haven't completed any challenges." },
  { path: 'modules/10/gamification/leaderboard', shows: 'Noor Rahman' },
  { path: 'modules/10/gamification/info', shows: 'The Horizon Trail' },
  { path: 'modules/11/live-stream/list', shows: 'The expo floor studio' },
  { path: 'modules/12/videolibrary/display', shows: 'The century of the city' },
  { path: 'modules/12/videolibrary/video/1', shows: 'A first look at the summit', only: 'attendees' },
  { path: 'modules/32/videolibrary/display', shows: 'The century of the city' },
  { path: 'modules/13/document', shows: 'Delegate guide' },
  { path: 'modules/14/abstracts', shows: 'Street trees and summer heat' },
  { path: 'modules/14/abstracts/2', shows: 'School streets, one year on' },
  { path: 'modules/15/map', shows: 'Exhibitor stands' },
  { path: 'modules/16/info-page', shows: 'Wi-Fi and charging' },
  { path: 'modules/17/widget', shows: 'Free coffee', showsOnFailure: 'Not much going on around here' },
  { path: 'modules/18/rondelo/list', shows: 'The Atrium Lounge' },
  { path: 'modules/19/social-media', shows: 'horizon.cities' },
  { path: 'modules/19/social-media/facebook/HorizonCitiesSummit', shows: 'View on Facebook' },
  { path: 'modules/19/social-media/youtube/HorizonCitiesTV', shows: 'View on Youtube' },
  { path: 'modules/19/social-media/snapchat/horizonlive', shows: 'View on Snapchat' },
  { path: 'modules/19/social-media/twitter', shows: 'Good morning from the harbour!' },
  { path: 'modules/19/social-media/twitter-hashtags', shows: 'Good morning from the harbour!' },
  { path: 'modules/20/iframe', shows: 'Embedded page' },
  { path: 'modules/22/portal/list', shows: 'Open Streets Festival' },
  { path: 'modules/22/portal/app/2', shows: 'What to expect' },
  { path: 'challenge/3', shows: 'I come in twice a day' },
  { path: 'chat/1', shows: 'Good to meet you at the flood walk', only: 'attendees' },
  { path: 'company/1', shows: 'We build neighbourhood batteries' },
  { path: 'info-page/1', shows: 'By train and tram' },
  { path: 'live-polling/1', shows: 'Wider pavements' },
  { path: 'stream/2', shows: 'A panel on what a city may measure', only: 'attendees' },
  { path: 'map/1', shows: 'Harbour Exchange' },
  { path: 'note/3', shows: 'Trial first, consult after', only: 'attendees' },
  { path: 'people/2', shows: 'Tom is Transport Planner' },
  { path: 'poll/3', shows: 'How did you travel most of the way?' },
  { path: 'poll/2/complete', shows: 'Your answers shape next year’s programme' },
  { path: 'qanda/1', shows: 'Shopkeepers feared losing trade' },
  { path: 'response?challengeId=3&moduleId=10', shows: 'INCORRECT!', state: { response: '{"status":422}' } },
  { path: 'install', shows: 'Continue to web app' },
  { path: 'user/account', shows: 'Add Device', only: 'attendees' },
  { path: 'user/alerts', shows: 'Bring your badge to the rooftop reception', only: 'attendees' },
  { path: 'user/chat', shows: 'Coffee is on me afterwards', only: 'attendees' },
  { path: 'user/notes', shows: 'People to follow up with', only: 'attendees' },
  { path: 'user/meetings', shows: 'Morning check-in', only: 'attendees' },
  { path: 'user/badge', shows: 'Maya Okafor', only: 'attendees' },
  { path: 'user/event-connections', shows: 'Leila Haddad', only: 'attendees' },
  { path: 'user/business-cards', shows: 'Mateo Álvarez', only: 'attendees' },
  { path: 'user/business-cards/edit', shows: 'atlasurbanlab.example', only: 'attendees' },
  { path: 'user/personal-agenda', shows: 'Morning check-in', only: 'attendees' },
  { path: 'user/profile', shows: 'Dietary requirements', only: 'attendees' },
  { path: 'user/surveys', shows: 'Your journey here', showsVisitors: 'You have not submitted' },
  { path: 'user', shows: 'Take me home' },
  { path: '404', shows: 'Take me home' },
  { path: 'no-such-page', shows: 'Take me home' },
  { path: 'login', shows: 'Email Address', only: 'visitors' },
  { path: 'reset?uid=1&token=unused', shows: 'Set your new password', only: 'visitors' },
  { path: 'verify/used-up', shows: 'Email Address', alert: 'This link has expired', only: 'visitors' },
  { path: '/container', shows: 'Welcome to your event', only: 'visitors' },
  { path: '/failed-to-load/demo', shows: 'Please check your connection and try again', only: 'visitors' },
];

export const ATTENDEE_PAGES = DEMO_PAGES.filter(({ only }) => only !== 'visitors');
export const VISITOR_ONLY_PAGES = DEMO_PAGES.filter(({ only }) => only === 'visitors');
