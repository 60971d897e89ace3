import { createActionGroup, emptyProps, props } from '@ngrx/store';
import type { AgendaQuery } from './agenda-query';
import type { AgendaFilter, AgendaModuleSettings, AgendaTab, AgendaView, ScheduleToggleView } from './agenda.model';
import type { ExpandedSession, SessionListItem, SessionPlaces } from './session.model';

export const AgendaModuleActions = createActionGroup({
  source: 'Agenda Module',
  events: {
    'Enter Page': props<{ moduleId: number; query: AgendaQuery }>(),
    'Enter Unloaded Date': props<{ date: number }>(),
    'Leave Page': emptyProps(),
    'Change Tab': props<{ newTab: AgendaTab }>(),
    'Change View': props<{ newView: AgendaView }>(),
    'Change Date': props<{ relativeChange: number }>(),
    'Toggle Attending Session': props<{ sessionId: number }>(),
    'End Schedule Notification': emptyProps(),
    'Click Session': props<{ sessionId: number }>(),
    'Session Expanded': props<{ sessionId: number }>(),
    'Toggle Search Open': emptyProps(),
    'Submit Search': props<{ searchTerm: string }>(),
    'I Cal Download': emptyProps(),
    'Open Filter': emptyProps(),
    /** `filter` is absent if the dialog was closed without saving. */
    'Save Filter': props<{ filter?: AgendaFilter }>(),
    'Clear Filter': emptyProps(),
  },
});

export const AgendaModuleApiActions = createActionGroup({
  source: 'Agenda Module Api',
  events: {
    'Fetch Module Data Success': props<{ module: AgendaModuleSettings; days: number[]; initialDate?: number }>(),
    'Fetch Module Data Failure': props<{ error: unknown }>(),
    'Fetch Sessions For Date Success': props<{ date: number; sessions: SessionListItem[] }>(),
    'Fetch Sessions For Date Failure': props<{ date: number; error: unknown }>(),
    /**
     * Replaces the visible sessions. Drops the sessions of all other days and the details of expanded cards, because
     * these may have changed too. They are fetched again when the user next opens the day or the card.
     */
    'Reload Success': props<{
      module: AgendaModuleSettings;
      days: number[];
      date?: number;
      sessions: SessionListItem[];
      /** Absent if there is no search term. */
      searchResults?: SessionListItem[];
    }>(),
    'Fetch Sessions For Search Success': props<{ sessions: SessionListItem[] }>(),
    'Fetch Sessions For Search Failure': props<{ error: unknown }>(),
    'Fetch Expanded Session Success': props<{ expandedSession: ExpandedSession }>(),
    'Fetch Expanded Session Failure': props<{ error: unknown }>(),
  },
});

export const AgendaScheduleApiActions = createActionGroup({
  source: 'Agenda Api',
  events: {
    'Toggle Schedule Success': props<{
      sessionId: number;
      view: ScheduleToggleView;
      attending: boolean;
      places: SessionPlaces;
    }>(),
    /** `error` is absent if the user isn't logged in, has cancelled the confirmation dialog, or has left the page. */
    'Toggle Schedule Failure': props<{ sessionId: number; view: ScheduleToggleView; error?: unknown }>(),
  },
});

export const AgendaActions = createActionGroup({
  source: 'Agenda',
  events: {
    /** Dispatched when a page that uses the user's own schedule opens. */
    'Fetch Personal Agenda': emptyProps(),
    'Fetch Personal Agenda Success': props<{ personalAgenda: number[] }>(),
  },
});
