import { holdsText } from '@core/search/spelling';
import { createSelector } from '@ngrx/store';
import { choosesNothing, defaultFilter, passesFilter } from './agenda-filter';
import { LOADING, type AgendaModuleState } from './agenda-module.reducer';
import type { AgendaQuery } from './agenda-query';
import { AgendaTabEnum, AgendaViewEnum } from './agenda.model';
import { agendaFeature } from './agenda.reducer';
import { separateByDate } from './date-separations';

export const selectPersonalAgenda = createSelector(agendaFeature.selectShared, (shared) => shared.personalAgenda);

const selectState = agendaFeature.selectModule;

// Selects a single field. What is built on it runs again only when that field changes, and not with every change of the
// state. With hundreds of sessions, that matters.
function field<Name extends keyof AgendaModuleState>(name: Name) {
  return createSelector(selectState, (state) => state[name]);
}

const selectDay = createSelector(selectState, ({ dateStates, currentDate = 0 }) => dateStates[currentDate] ?? LOADING);

/**
 * In the list, a search shows what the server finds on all days. The calendar shows one day, so a search only narrows
 * that.
 */
const selectShowsResults = createSelector(
  selectState,
  ({ searchTerm, view }) => !!searchTerm && view !== AgendaViewEnum.Calendar,
);

const selectCandidates = createSelector(
  selectShowsResults,
  field('search'),
  selectDay,
  field('searchTerm'),
  (showsResults, search, { sessions }, term) => {
    if (showsResults) return search.sessions;
    return term ? sessions.filter(({ title }) => holdsText(title, term)) : sessions;
  },
);

const selectOnlyIds = createSelector(field('tab'), selectPersonalAgenda, (tab, personalAgenda) =>
  tab === AgendaTabEnum.MySchedule ? new Set(personalAgenda) : undefined,
);

const selectSessions = createSelector(selectCandidates, selectOnlyIds, field('filter'), (sessions, onlyIds, filter) =>
  sessions.filter((session) => (onlyIds?.has(session.id) ?? true) && passesFilter(session, filter)),
);

const selectDateSeparations = createSelector(selectSessions, field('expandedSessions'), (sessions, expanded) =>
  separateByDate(sessions.map((slim) => ({ slim, expanded: expanded[slim.id] }))),
);

const selectSessionsStatus = createSelector(
  selectShowsResults,
  field('search'),
  selectDay,
  (showsResults, search, day) => (showsResults ? search : day).status,
);

const selectFilterApplied = createSelector(
  field('module'),
  field('filter'),
  (module, filter) => !!module && (!choosesNothing(filter) || filter.filterMode !== defaultFilter(module).filterMode),
);

export const AgendaModuleSelectors = {
  selectState,
  selectCurrentDate: field('currentDate'),
  selectFilterApplied,

  /** `undefined` until the days are known. */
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
