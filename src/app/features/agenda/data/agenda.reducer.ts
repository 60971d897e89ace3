import { combineReducers, createFeature, createReducer, on } from '@ngrx/store';
import { agendaModuleReducer } from './agenda-module.reducer';
import { AgendaActions, AgendaScheduleApiActions } from './agenda.actions';

/** The ids of the sessions in the user's schedule. They come from the logged-in person, so a logout clears them. */
const sharedReducer = createReducer<{ personalAgenda: number[] }>(
  { personalAgenda: [] },
  on(AgendaActions.fetchPersonalAgendaSuccess, (_, { personalAgenda }) => ({ personalAgenda })),
  on(AgendaScheduleApiActions.toggleScheduleSuccess, ({ personalAgenda }, { sessionId, attending }) => ({
    personalAgenda: personalAgenda.filter((id) => id !== sessionId).concat(attending ? sessionId : []),
  })),
);

const reducer = combineReducers({ module: agendaModuleReducer, shared: sharedReducer });

export const agendaFeature = createFeature({ name: 'agenda', reducer });
