import type { LoadStatus } from '@core/data/loading/load-status';
import { createFeature, createReducer, on } from '@ngrx/store';
import type { ExpandedSession } from '../../data/session.model';
import { PersonalAgendaApiActions, PersonalAgendaPageActions } from './personal-agenda.actions';
import type { ScheduledItem } from './scheduled-item.model';

/** Each date is the start of a local day. */
interface PersonalAgendaState {
  status: LoadStatus;
  /** The days with items in the user's schedule. */
  sessionDates: number[];
  currentDate: number;
  /** The day that was loaded last, with its items. `null` if the selected day has failed to load. */
  day: { date: number; items: ScheduledItem[] } | null | undefined;
  expandedSessions: Record<number, ExpandedSession>;
}

const initialState: PersonalAgendaState = {
  status: 'loading',
  sessionDates: [],
  currentDate: 0,
  day: undefined,
  expandedSessions: {},
};

export const personalAgendaFeature = createFeature({
  name: 'personalAgenda',
  reducer: createReducer(
    initialState,
    on(PersonalAgendaPageActions.enterPage, PersonalAgendaPageActions.leavePage, () => initialState),
    on(PersonalAgendaApiActions.getPersonalAgendaPageDataSuccess, (state, { dates, date, items }) => ({
      ...state,
      status: 'loaded',
      sessionDates: dates,
      currentDate: date,
      day: { date, items },
      expandedSessions: {},
    })),
    on(PersonalAgendaApiActions.getPersonalAgendaPageDataFailure, (state) => ({ ...state, status: 'failed' })),
    on(PersonalAgendaPageActions.getSessionsForDate, (state, { date }) => ({
      ...state,
      currentDate: date,
      day: state.day ?? undefined,
    })),
    on(PersonalAgendaApiActions.getSessionsForDateSuccess, (state, { date, items }) => ({
      ...state,
      day: { date, items },
    })),
    on(PersonalAgendaApiActions.getSessionsForDateFailure, (state) => ({
      ...state,
      day: state.day?.date === state.currentDate ? state.day : null,
    })),
    on(PersonalAgendaApiActions.fetchExpandedSessionSuccess, (state, { expandedSession }) => ({
      ...state,
      expandedSessions: { ...state.expandedSessions, [expandedSession.id]: expandedSession },
    })),
  ),
});
