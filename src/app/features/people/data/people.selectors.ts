import { windowRows } from '@core/data/paging/page-window';
import { createSelector } from '@ngrx/store';
import { peopleVisibilityFeature } from './people-visibility.reducer';
import { peopleFeature } from './people.reducer';
import { groupByAgenda } from './person-agendas';

const { selectDetailState, selectListState } = peopleFeature;

const selectPerson = createSelector(selectDetailState, (detail) => detail?.person);
const selectPersonSessions = createSelector(selectDetailState, (detail) => detail?.sessions);

export const PeopleSelectors = {
  selectDetail: selectDetailState,
  selectPerson,
  selectSessions: createSelector(selectPersonSessions, (sessions) => (sessions ? groupByAgenda(sessions) : [])),
  selectDocuments: (language: string) =>
    createSelector(selectPerson, (person) =>
      (person?.documents ?? []).filter(
        ({ available_languages: languages }) => !languages?.length || languages.includes(language),
      ),
    ),
  /** The browser tab's title has only those parts of the name that the page may show. */
  selectPersonPageTitle: createSelector(selectPerson, peopleVisibilityFeature.selectRules, (person, rules) =>
    (['first_name', 'last_name'] as const)
      .map((part) => rules?.[part] && person?.[part])
      .filter(Boolean)
      .join(' '),
  ),
  selectListView: createSelector(selectListState, (list) => ({
    ...list,
    people: windowRows(list.window, ({ id }) => id),
  })),
};
