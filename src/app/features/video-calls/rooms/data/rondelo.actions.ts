import { createActionGroup, emptyProps, props } from '@ngrx/store';
import type { RondeloRoom } from './rondelo.model';

export const RondeloActions = createActionGroup({
  source: 'Rondelo',
  events: {
    'Get Rooms': props<{ moduleId: number }>(),
    'Get Rooms Success': props<{ rooms: RondeloRoom[] }>(),
    'Get Rooms Failure': props<{ error: unknown }>(),
    'Leave Page': emptyProps(),
  },
});
