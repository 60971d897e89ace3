import { createActionGroup, emptyProps, props } from '@ngrx/store';
import type { ZoomConfig, ZoomEntity } from './zoom.model';

export const AgendaSessionZoomActions = createActionGroup({
  source: 'Agenda Session Zoom',
  events: {
    'Get Zoom Entity Success': props<{ zoomEntity: ZoomEntity }>(),
    'Get Zoom Entity Failure': props<{ error: unknown }>(),
    'Get Signature': emptyProps(),
    'Get Zoom Config Success': props<{ config: ZoomConfig }>(),
    'Get Zoom Config Failure': props<{ error: unknown }>(),
  },
});
