import { createFeature, createReducer, on } from '@ngrx/store';
import { AgendaSessionActions } from '../data/agenda-session.actions';
import { AgendaSessionZoomActions } from './session-zoom.actions';
import type { ZoomConfig, ZoomEntity } from './zoom.model';

interface SessionZoomState {
  zoomEntity: ZoomEntity | undefined;
  config: ZoomConfig | undefined;
}

const initialState: SessionZoomState = { zoomEntity: undefined, config: undefined };

export const sessionZoomFeature = createFeature({
  name: 'sessionZoom',
  reducer: createReducer(
    initialState,
    on(AgendaSessionActions.leavePage, () => initialState),
    on(AgendaSessionZoomActions.getZoomEntitySuccess, (state, { zoomEntity }) => ({ ...state, zoomEntity })),
    on(AgendaSessionZoomActions.getZoomConfigSuccess, (state, { config }) => ({ ...state, config })),
  ),
});
