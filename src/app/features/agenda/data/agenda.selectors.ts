import { containsText } from '@core/util/text/contains-text';
import { createSelector } from '@ngrx/store';
import { defaultFilter, isEmptyFilter, passesFilter } from './agenda-filter';
import { LOADING_SESSION_SET, type AgendaModuleState } from './agenda-module.reducer';
import type { AgendaQuery } from './agenda-query';
import { AgendaTabEnum, AgendaViewEnum } from './agenda.model';
import { agendaFeature } from './agenda.reducer';
import { separateByDate } from './date-separations';

export const selectPersonalAgenda = createSelector(agendaFeature.selectShared, (shared) => shared.personalAgenda);

const selectState = agendaFeature.selectModule;

// Selects a single field, so that dependent selectors run only when that field changes. With hundreds of sessions, this
// saves a lot of work.
function field<Name extends keyof AgendaModuleState>(name: Name) {
  return createSelector(selectState, (state) => state[name]);
}

const selectDay = createSelector(
  selectState,
  ({ dateStates, currentDate = 0 }) => dateStates[currentDate] ?? LOADING_SESSION_SET,
);

/** In the list, a search shows the server's results from all days. In the calendar, it only filters the visible day. */
const selectShowsSearchResults = createSelector(
  selectState,
  ({ searchTerm, view }) => !!searchTerm && view !== AgendaViewEnum.Calendar,
);

const selectCandidates = createSelector(
  selectShowsSearchResults,
  field('search'),
  selectDay,
  field('searchTerm'),
  (showsSearchResults, search, { sessions }, term) => {
    if (showsSearchResults) return search.sessions;
    return term ? sessions.filter(({ title }) => containsText(title, term)) : sessions;
  },
);

const selectAllowedIds = createSelector(field('tab'), selectPersonalAgenda, (tab, personalAgenda) =>
  tab === AgendaTabEnum.MySchedule ? new Set(personalAgenda) : undefined,
);

const selectSessions = createSelector(
  selectCandidates,
  selectAllowedIds,
  field('filter'),
  (sessions, allowedIds, filter) =>
    sessions.filter((session) => (allowedIds?.has(session.id) ?? true) && passesFilter(session, filter)),
);

const selectDateSeparations = createSelector(selectSessions, field('expandedSessions'), (sessions, expanded) =>
  separateByDate(sessions.map((slim) => ({ slim, expanded: expanded[slim.id] }))),
);

const selectSessionsStatus = createSelector(
  selectShowsSearchResults,
  field('search'),
  selectDay,
  (showsSearchResults, search, day) => (showsSearchResults ? search : day).status,
);

const selectFilterApplied = createSelector(
  field('module'),
  field('filter'),
  (module, filter) => !!module && (!isEmptyFilter(filter) || filter.filterMode !== defaultFilter(module).filterMode),
);

export const AgendaModuleSelectors = {
  selectState,
  selectCurrentDate: field('currentDate'),
  selectFilterApplied,

  /** `undefined` until the module is loaded. */
  selectQuery: createSelector(selectState, ({ status, filter, filterOpen, tab, view, currentDate }) =>
    status === 'loaded' ? ({ filter, filterOpen, tab, view, date: currentDate } satisfies AgendaQuery) : undefined,
  ),

  selectPageView: createSelector(
    selectState,
    createSelector({
      sessionsStatus: selectSessionsStatus,
      sessions: selectSessions,
      dateSeparations: selectDateSeparations,
      filterApplied: selectFilterApplied,
      personalAgenda: selectPersonalAgenda,
    }),
    (state, derived) => ({ ...state, ...derived }),
  ),
};
