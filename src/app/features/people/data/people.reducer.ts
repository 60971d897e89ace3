import { AppCoreActions } from '@core/app-core/app-core.actions';
import type { PeopleVisibility } from '@core/people/people-visibility.model';
import { combineReducers, createFeature, createReducer, on } from '@ngrx/store';
import type { DisplayedEntry } from './displayed-custom-fields';
import { peopleListReducer } from './people-list.reducer';
import { PeopleApiActions, PeopleDetailActions } from './people.actions';
import type { PersonSessions } from './person-sessions.model';
import type { Person, PublicBusinessCard } from './person.model';

interface VisibilityState {
  /** The event whose rules are held. */
  appName?: string;
  peopleVisibility?: PeopleVisibility;
}

interface PersonDetail {
  person: Person;
  sessions: PersonSessions;
  customFields: DisplayedEntry[];
  businessCard?: PublicBusinessCard;
}

const visibilityState = createReducer<VisibilityState>(
  {},
  on(AppCoreActions.initialiseApp, (state, { appName }) => (appName === state.appName ? state : { appName })),
  on(PeopleApiActions.fetchVisibilitySuccess, (state, { peopleVisibility }) => ({ ...state, peopleVisibility })),
);

/** Null until the open page's person has arrived. */
const detailState = createReducer<PersonDetail | null>(
  null,
  on(PeopleDetailActions.enterPage, PeopleDetailActions.leavePage, () => null),
  on(PeopleApiActions.fetchDetailSuccess, (_, { person, sessions, customFields }) => ({
    person,
    sessions,
    customFields,
  })),
  on(PeopleApiActions.fetchDetailBusinessCardSuccess, (state, { businessCard }) => state && { ...state, businessCard }),
);

const reducer = combineReducers({ visibilityState, detailState, listState: peopleListReducer });

export const peopleFeature = createFeature({ name: 'people', reducer });
