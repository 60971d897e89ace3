/**
 * The pages that attendees use most: the path within an event, and an element that exists once the content is rendered.
 */
export const MAIN_PAGES = [
  { name: 'home', path: 'modules/1/html', content: 'pv-html h2' },
  { name: 'agenda', path: 'modules/2/agenda/list', content: 'pv-agenda-card' },
  { name: 'session', path: 'modules/2/agenda/session/205', content: 'main [role=tab]' },
  { name: 'people', path: 'modules/4/people', content: 'pv-people-list li' },
  { name: 'person', path: 'people/2', content: 'pv-person-header' },
  { name: 'companies', path: 'modules/5/companies/list', content: 'pv-company-card' },
  { name: 'company', path: 'company/1', content: 'pv-company-detail-header' },
  { name: 'feed', path: 'modules/6/feed', content: 'pv-activity-feed-post' },
  { name: 'chats', path: 'user/chat', content: 'pv-chat-list-page li' },
  { name: 'chat', path: 'chat/1', content: '[role=log] p' },
];
