import type { WireValue } from '@core/api/models/api-models';
import type { Track } from './session.model';

export const AgendaTabEnum = { Schedule: 1, MySchedule: 2 } as const;
export type AgendaTab = WireValue<typeof AgendaTabEnum>;

export const AgendaViewEnum = { List: 'list', Calendar: 'calendar' } as const;
export type AgendaView = WireValue<typeof AgendaViewEnum>;

export const GroupSessionsByEnum = { location: 'location', filters: 'filters' } as const;
export type GroupSessionsBy = WireValue<typeof GroupSessionsByEnum>;

export const FilterModeEnum = { Additive: 'additive', Subtractive: 'subtractive' } as const;

/** The page on which a session was added to the schedule or removed from it. */
export const ScheduleToggleViewEnum = { Module: 'module', Session: 'session' } as const;
export type ScheduleToggleView = WireValue<typeof ScheduleToggleViewEnum>;

export const AGENDA_ANALYTICS_KEYS = {
  agendaListItem: 'agenda_list_item',
  sessionPage: 'session',
  sessionChatMessage: 'session_chat_message',
} as const;

/** The optional parts of a session card. Absent means disabled. */
export interface EnabledFeatures {
  expand_show_documents?: boolean;
  expand_show_features?: boolean;
  expand_show_location?: boolean;
  expand_show_speakers?: boolean;
  expand_show_subtitle?: boolean;
}

export interface AgendaModuleSettings extends Required<EnabledFeatures> {
  module: number;
  /** The start of each session. */
  utc_start_times: string[];
  filters_limit_results: boolean;
  calendar_view_enabled: boolean;
  default_view: AgendaView;
  group_sessions_by: GroupSessionsBy;
  filter_options: FilterOptions;
  show_whats_next_prompt: boolean;
}

export interface FilterOptions {
  tracks: Track[];
  locations: { id: number; name: string }[];
}

export interface AgendaFilter {
  /** Comes from the URL, so it can be any string. Any value other than "additive" counts as subtractive. */
  filterMode?: string;
  /** Track ids. */
  filters: number[];
  locations: number[];
}
