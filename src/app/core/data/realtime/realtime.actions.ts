import { createActionGroup, emptyProps, props } from '@ngrx/store';

export const RealtimeApiActions = createActionGroup({
  source: 'Realtime Api',
  events: {
    'Initialise Ably Success': emptyProps(),
    'Initialise Ably Failure': props<{ error: unknown }>(),
    'Initialise Firebase Success': emptyProps(),
    'Initialise Firebase Failure': props<{ error: unknown }>(),
    'Refresh Firebase Success': emptyProps(),
    'Refresh Firebase Failure': props<{ error: unknown }>(),
    'Connected To Private Channel': emptyProps(),
    'Disconnected From Private Channel': emptyProps(),
    'Firebase Sign Out': emptyProps(),
    'Presence Update': emptyProps(),
  },
});
