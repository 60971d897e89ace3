import type { TablePage } from '@core/api/http/api.model';
import type { Document } from '@core/api/models/document.model';
import type { ScrollPosition } from '@core/data/paging/page-window';
import type { PeopleVisibility } from '@core/people/people-visibility.model';
import { createActionGroup, emptyProps, props } from '@ngrx/store';
import type { DisplayedCustomFieldEntry } from './displayed-custom-fields';
import type { PersonSessions } from './person-sessions.model';
import type {
  ContactablePerson,
  PeopleModuleSettings,
  Person,
  PersonListItem,
  PublicBusinessCard,
} from './person.model';

export const PeopleApiActions = createActionGroup({
  source: 'People Api',
  events: {
    'Fetch Detail Success': props<{
      person: Person;
      sessions: PersonSessions;
      customFields: DisplayedCustomFieldEntry[];
    }>(),
    'Fetch Detail Failure': props<{ error: unknown }>(),
    'Fetch Detail Business Card Success': props<{ businessCard: PublicBusinessCard }>(),
    'Fetch Detail Business Card Failure': props<{ error: unknown }>(),
    'Fetch List Success': props<{
      module: PeopleModuleSettings;
      paginatedResponse: TablePage<PersonListItem>;
      /** The number of the loaded page. Undefined for page 0. */
      first?: number;
    }>(),
    'Fetch List Failure': props<{ error: unknown }>(),
    'Fetch Pagination Success': props<{ paginatedResponse: TablePage<PersonListItem> }>(),
    'Fetch Pagination Failure': props<{ error: unknown }>(),
    'Fetch Visibility Success': props<{ peopleVisibility: PeopleVisibility }>(),
    'Fetch Visibility Failure': props<{ error: unknown }>(),
  },
});

export const PeopleVisibilityActions = createActionGroup({
  source: 'People Visibility',
  events: {
    'Gain Access': emptyProps(),
  },
});

export const PeopleDetailActions = createActionGroup({
  source: 'People Detail',
  events: {
    'Enter Page': props<{ personId: number }>(),
    'Agenda Item Click': props<{ moduleId: number; sessionId: number }>(),
    'Document Item Click': props<{ document: Document }>(),
    /** Before you dispatch this, open the call's window, as `PersonActionService.videoCall` does. */
    'Open Video Chat': props<{ person: ContactablePerson }>(),
    'Open Exchange Business Card Modal': emptyProps(),
    'Leave Page': emptyProps(),
  },
});

export const PeopleListActions = createActionGroup({
  source: 'People List',
  events: {
    'Enter Page': props<{ moduleId: number; first?: number }>(),
    'Submit Search': props<{ searchTerm: string; moduleId: number; first?: number }>(),
    Refresh: props<{ moduleId: number }>(),
    'Scroll To': props<{ position: ScrollPosition }>(),
    'Select Person': props<{ personId: number }>(),
    'Leave Page': emptyProps(),
  },
});
