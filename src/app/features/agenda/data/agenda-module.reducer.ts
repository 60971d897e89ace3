import type { LoadStatus } from '@core/data/loading/load-status';
import { createReducer, on } from '@ngrx/store';
import { defaultFilter } from './agenda-filter';
import { AgendaModuleActions, AgendaModuleApiActions, AgendaScheduleApiActions } from './agenda.actions';
import {
  AgendaTabEnum,
  AgendaViewEnum,
  ScheduleToggleViewEnum,
  type AgendaFilter,
  type AgendaModuleSettings,
  type AgendaTab,
  type AgendaView,
} from './agenda.model';
import { sortByStart } from './session-times';
import type { ExpandedSession, SessionListItem, SessionPlaces } from './session.model';

/** The sessions of one day or of one search, sorted by start. */
export interface SessionSet {
  status: LoadStatus;
  sessions: SessionListItem[];
}

export interface AgendaModuleState {
  moduleId: number;
  status: LoadStatus;
  module?: AgendaModuleSettings;
  tab: AgendaTab;
  /**
   * The list or the calendar. Until the module is loaded, this may be the calendar even if the module offers only the
   * list.
   */
  view?: AgendaView;
  /** The start of each local day that has sessions. */
  populatedDates: number[];
  currentDate?: number;
  /** The sessions of each day, keyed by the start of the day. Contains only days that have been requested. */
  dateStates: Record<number, SessionSet>;
  expandedSessions: Record<number, ExpandedSession>;
  togglingSessionsInProgress: number[];
  scheduleNotification: boolean;
  searchOpen: boolean;
  searchTerm: string;
  search: SessionSet;
  filter: AgendaFilter;
  filterOpen: boolean;
}

export const LOADING_SESSION_SET: SessionSet = { status: 'loading', sessions: [] };
const FAILED_SESSION_SET: SessionSet = { status: 'failed', sessions: [] };

const initialState: AgendaModuleState = {
  moduleId: 0,
  status: 'loading',
  tab: AgendaTabEnum.Schedule,
  populatedDates: [],
  dateStates: {},
  expandedSessions: {},
  togglingSessionsInProgress: [],
  scheduleNotification: false,
  searchOpen: false,
  searchTerm: '',
  search: LOADING_SESSION_SET,
  filter: defaultFilter(),
  filterOpen: false,
};

export const agendaModuleReducer = createReducer(
  initialState,
  on(AgendaModuleActions.enterPage, (_, { moduleId, query: { tab = initialState.tab, view, filter, filterOpen } }) => ({
    ...initialState,
    moduleId,
    tab,
    view,
    filter,
    filterOpen,
  })),
  on(AgendaModuleActions.leavePage, () => initialState),
  on(AgendaModuleApiActions.fetchModuleDataSuccess, (state, { module, days, initialDate }) => ({
    ...state,
    status: 'loaded',
    module,
    populatedDates: days,
    currentDate: initialDate,
    view: viewIn(module, state.view),
    filter: { ...state.filter, filterMode: state.filter.filterMode ?? defaultFilter(module).filterMode },
  })),
  // Drops all sessions, even those that were loaded in parallel with the module, because they may be out of date when a
  // retry loads the module.
  on(AgendaModuleApiActions.fetchModuleDataFailure, (state) => ({
    ...state,
    status: 'failed',
    module: undefined,
    dateStates: {},
  })),

  on(AgendaModuleActions.changeTab, (state, { newTab }) => ({ ...state, tab: newTab })),
  on(AgendaModuleActions.changeView, (state, { newView }) => ({ ...state, view: newView })),
  on(AgendaModuleActions.changeDate, (state, { relativeChange }) => {
    const index = state.populatedDates.findIndex((day) => day === state.currentDate);
    return { ...state, currentDate: state.populatedDates[index + relativeChange] ?? state.currentDate };
  }),
  on(AgendaModuleActions.enterUnloadedDate, (state, { date }) => withDay(state, date, LOADING_SESSION_SET)),
  on(AgendaModuleApiActions.fetchSessionsForDateSuccess, (state, { date, sessions }) =>
    withDay(state, date, toLoadedSet(sessions)),
  ),
  on(AgendaModuleApiActions.reloadSuccess, (state, { module, days, date, sessions, searchResults }) => ({
    ...state,
    module,
    view: viewIn(module, state.view),
    populatedDates: days,
    currentDate: date,
    dateStates: date === undefined ? {} : { [date]: toLoadedSet(sessions) },
    search: searchResults ? toLoadedSet(searchResults) : state.search,
    expandedSessions: {},
  })),
  on(AgendaModuleApiActions.fetchSessionsForDateFailure, (state, { date }) => withDay(state, date, FAILED_SESSION_SET)),
  on(AgendaModuleApiActions.fetchExpandedSessionSuccess, (state, { expandedSession }) => ({
    ...state,
    expandedSessions: { ...state.expandedSessions, [expandedSession.id]: expandedSession },
  })),

  on(AgendaModuleActions.toggleSearchOpen, (state) => ({ ...state, searchOpen: !state.searchOpen })),
  on(AgendaModuleActions.submitSearch, (state, { searchTerm }) => ({
    ...state,
    searchTerm,
    search: LOADING_SESSION_SET,
  })),
  on(AgendaModuleApiActions.fetchSessionsForSearchSuccess, (state, { sessions }) => ({
    ...state,
    search: toLoadedSet(sessions),
  })),
  on(AgendaModuleApiActions.fetchSessionsForSearchFailure, (state) => ({ ...state, search: FAILED_SESSION_SET })),

  on(AgendaModuleActions.openFilter, (state) => ({ ...state, filterOpen: true })),
  on(AgendaModuleActions.saveFilter, (state, { filter = state.filter }) => ({ ...state, filter, filterOpen: false })),
  on(AgendaModuleActions.clearFilter, (state) => ({ ...state, filter: defaultFilter(state.module) })),

  on(AgendaModuleActions.toggleAttendingSession, (state, { sessionId }) => ({
    ...state,
    togglingSessionsInProgress: [...state.togglingSessionsInProgress, sessionId],
  })),
  on(AgendaScheduleApiActions.toggleScheduleSuccess, (state, { sessionId, view, places }) => ({
    ...endToggle(state, sessionId),
    dateStates: Object.fromEntries(
      Object.entries(state.dateStates).map(([day, set]) => [day, withPlaces(set, places)]),
    ),
    search: withPlaces(state.search, places),
    scheduleNotification: state.scheduleNotification || view === ScheduleToggleViewEnum.Module,
  })),
  on(AgendaScheduleApiActions.toggleScheduleFailure, (state, { sessionId }) => endToggle(state, sessionId)),
  on(AgendaModuleActions.endScheduleNotification, (state) => ({ ...state, scheduleNotification: false })),
);

function viewIn(module: AgendaModuleSettings, requested?: AgendaView): AgendaView {
  return module.calendar_view_enabled ? (requested ?? module.default_view) : AgendaViewEnum.List;
}

function toLoadedSet(sessions: SessionListItem[]): SessionSet {
  return { status: 'loaded', sessions: sortByStart(sessions) };
}

function withDay(state: AgendaModuleState, date: number, set: SessionSet): AgendaModuleState {
  return { ...state, dateStates: { ...state.dateStates, [date]: set } };
}

function withPlaces(set: SessionSet, { id, capacity, remaining_places }: SessionPlaces): SessionSet {
  const current = set.sessions.find((row) => row.id === id);
  if (!current || (current.capacity === capacity && current.remaining_places === remaining_places)) return set;
  const sessions = set.sessions.map((row) => (row === current ? { ...row, capacity, remaining_places } : row));
  return { ...set, sessions };
}

function endToggle(state: AgendaModuleState, sessionId: number): AgendaModuleState {
  return { ...state, togglingSessionsInProgress: state.togglingSessionsInProgress.filter((id) => id !== sessionId) };
}
