import { windowRows } from '@core/paging/page-window';
import { createSelector } from '@ngrx/store';
import { peopleFeature } from './people.reducer';
import { groupByAgenda } from './person-agendas';

const { selectDetailState, selectListState, selectVisibilityState } = peopleFeature;

const selectPerson = createSelector(selectDetailState, (detail) => detail?.person);
const selectPersonSessions = createSelector(selectDetailState, (detail) => detail?.sessions);

export const PeopleSelectors = {
  selectPeopleVisibility: createSelector(selectVisibilityState, (state) => state.peopleVisibility),
  selectDetail: selectDetailState,
  selectPerson,
  selectSessions: createSelector(selectPersonSessions, (sessions) => (sessions ? groupByAgenda(sessions) : [])),
  selectDocuments: (language: string) =>
    createSelector(selectPerson, (person) =>
      (person?.documents ?? []).filter(
        ({ available_languages: languages }) => !languages?.length || languages.includes(language),
      ),
    ),
  /** The tab's title gives away no more of a name than the page does. */
  selectPersonPageTitle: createSelector(selectPerson, selectVisibilityState, (person, { peopleVisibility }) =>
    (['first_name', 'last_name'] as const)
      .map((part) => peopleVisibility?.[part] && person?.[part])
      .filter(Boolean)
      .join(' '),
  ),
  selectListView: createSelector(selectListState, (list) => ({
    ...list,
    people: windowRows(list.window, ({ id }) => id),
  })),
};
