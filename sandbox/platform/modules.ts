import type { AppModuleRecord } from '@core/navigation/modules/module.model';
import { eventState } from './event';
import { MODULE_IDS } from './module-ids';

type ModuleKey = keyof typeof MODULE_IDS;

const MENU: Record<ModuleKey, [name: string, type: string, glyph: string]> = {
  home: ['Welcome', 'html', 'home'],
  agenda: ['Agenda', 'agenda', 'today'],
  speakers: ['Speakers', 'people', 'record_voice_over'],
  attendees: ['Attendees', 'people', 'groups'],
  companies: ['Exhibitors', 'companies', 'storefront'],
  feed: ['Activity Feed', 'feed', 'dynamic_feed'],
  qanda: ['Q&A', 'qanda', 'question_answer'],
  livePolls: ['Live Polls', 'livepolling', 'poll'],
  surveys: ['Surveys', 'survey', 'fact_check'],
  challenges: ['Challenges', 'challenge', 'emoji_events'],
  liveStreams: ['Live Streams', 'livestream', 'live_tv'],
  videos: ['Video Library', 'videolibrary', 'video_library'],
  highlights: ['Highlights', 'videolibrary', 'movie'],
  documents: ['Documents', 'document', 'description'],
  abstracts: ['Posters (experimental)', 'abstracts', 'science'],
  maps: ['Maps', 'map', 'map'],
  info: ['Good to Know', 'infobooth', 'info'],
  widgets: ['Quick Links', 'widget', 'widgets'],
  rooms: ['Networking Rooms', 'rondelo', 'diversity_3'],
  social: ['Social Media', 'socialmedia', 'tag'],
  iframe: ['Travel Planner', 'iframe', 'directions_transit'],
  directLink: ['Opening Keynote', 'directlink', 'star'],
  portal: ['More Events', 'portal', 'apps'],
};

export const modulesOf = eventState((event) =>
  (event.blueprint.modules ?? (Object.keys(MENU) as ModuleKey[])).map((key, order): AppModuleRecord => {
    const [name, type, glyph] = MENU[key];
    return {
      id: MODULE_IDS[key],
      name,
      type,
      order,
      is_visible: true,
      icon_toggle: 'text',
      icon_text: glyph,
      icon_img: null,
      app: event.name,
    };
  }),
);
