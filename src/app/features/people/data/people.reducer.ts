import { combineReducers, createFeature, createReducer, on } from '@ngrx/store';
import type { DisplayedCustomFieldEntry } from './displayed-custom-fields';
import { peopleListReducer } from './people-list.reducer';
import { PeopleApiActions, PeopleDetailActions } from './people.actions';
import type { PersonSessions } from './person-sessions.model';
import type { Person, PublicBusinessCard } from './person.model';

interface PersonDetail {
  person: Person;
  sessions: PersonSessions;
  customFields: DisplayedCustomFieldEntry[];
  businessCard?: PublicBusinessCard;
}

/** `null` until the current page's person has loaded. */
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

const reducer = combineReducers({ detailState, listState: peopleListReducer });

export const peopleFeature = createFeature({ name: 'people', reducer });
