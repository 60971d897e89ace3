import { createActionGroup, emptyProps, props } from '@ngrx/store';
import type { ExpandedSession } from '../../data/session.model';
import type { ScheduledItem } from './scheduled-item.model';

export const PersonalAgendaPageActions = createActionGroup({
  source: 'Personal Agenda Page',
  events: {
    /** `activeDate` comes from the URL, so it can be any string. */
    'Enter Page': props<{ activeDate?: string }>(),
    'Get Sessions For Date': props<{ date: number }>(),
    'Download Sessions Ical': emptyProps(),
    'Go To Item': props<{ item: ScheduledItem }>(),
    'Session Expanded': props<{ moduleId: number; sessionId: number }>(),
    'Leave Page': emptyProps(),
  },
});

export const PersonalAgendaApiActions = createActionGroup({
  source: 'Personal Agenda Api',
  events: {
    'Get Personal Agenda Page Data Success': props<{ dates: number[]; date: number; items: ScheduledItem[] }>(),
    'Get Personal Agenda Page Data Failure': props<{ error: unknown }>(),
    'Get Sessions For Date Success': props<{ date: number; items: ScheduledItem[] }>(),
    'Get Sessions For Date Failure': props<{ error: unknown }>(),
    'Fetch Expanded Session Success': props<{ expandedSession: ExpandedSession }>(),
    'Fetch Expanded Session Failure': props<{ error: unknown }>(),
  },
});
