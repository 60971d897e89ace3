import { createActionGroup, emptyProps, props } from '@ngrx/store';
import type { MapModuleSettings, MapRecord, Size } from './map.model';

export const MapListActions = createActionGroup({
  source: 'Map List',
  events: {
    'Enter List': props<{ moduleId: number }>(),
    'Submit Search': props<{ searchTerm: string }>(),
    'Select Map': props<{ mapId: number }>(),
    'Refresh Page Data': emptyProps(),
    'Leave Page': emptyProps(),
  },
});

export const MapDetailActions = createActionGroup({
  source: 'Map Detail',
  events: {
    'Enter Detail': props<{ mapId: number; pindrop?: number }>(),
    'Load Gmap': props<{ map: MapRecord }>(),
    'Load Image Map': props<{ map: MapRecord; mapSize: Size }>(),
    'See All': emptyProps(),
    'Leave Page': emptyProps(),
    'Load failure': emptyProps(),
  },
});

export const MapApiActions = createActionGroup({
  source: 'Map Api',
  events: {
    'Get Maps Success': props<{ maps: MapRecord[]; modules: MapModuleSettings[] }>(),
    'Get Maps Failure': props<{ error: unknown }>(),
  },
});
