import { createActionGroup, emptyProps, props } from '@ngrx/store';
import type { InfoPage, InfoPageEntry } from './info-page.model';

export const InfoPageListPageActions = createActionGroup({
  source: 'Info Page List Page',
  events: {
    'Enter Page': props<{ moduleId: number }>(),
    'Leave Page': emptyProps(),
    'Refresh Page Data': props<{ moduleId: number }>(),
    'Submit Search': props<{ searchTerm: string }>(),
    'Select Info Page': props<{ infoPage: InfoPageEntry }>(),
  },
});

export const InfoPageDetailsActions = createActionGroup({
  source: 'Info Page Details',
  events: {
    'Enter Page': props<{ infoPageId: number }>(),
    'Leave Page': emptyProps(),
    'Select Info Page': props<{ infoPage: InfoPageEntry }>(),
  },
});

export const InfoPageApiActions = createActionGroup({
  source: 'Info Page Api',
  events: {
    'Get Info Page List Page Data Success': props<{ infoPages: InfoPageEntry[] }>(),
    'Get Info Page List Page Data Failure': props<{ error: unknown }>(),
    'Get Info Page Details Page Data Success': props<{ infoPage: InfoPage }>(),
    'Get Info Page Details Page Data Failure': props<{ error: unknown }>(),
  },
});
