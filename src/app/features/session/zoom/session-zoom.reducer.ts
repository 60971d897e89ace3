import { createFeature, createReducer, on } from '@ngrx/store';
import { AgendaApiActions, AgendaSessionActions } from '../data/agenda-session.actions';
import { AgendaSessionZoomActions } from './session-zoom.actions';
import type { ZoomConfig, ZoomEntity } from './zoom.model';

interface SessionZoomState {
  /** Identifies the session's meeting or webinar. */
  link: string;
  zoomEntity: ZoomEntity | undefined;
  config: ZoomConfig | undefined;
}

const initialState: SessionZoomState = { link: '', zoomEntity: undefined, config: undefined };

export const sessionZoomFeature = createFeature({
  name: 'sessionZoom',
  reducer: createReducer(
    initialState,
    on(AgendaSessionActions.leavePage, () => initialState),
    // If the session gets another call, clears only `zoomEntity`, so that the new call is loaded. The page shows
    // `config`, so the current call stays visible until then. It also stays if the session no longer has a call.
    on(AgendaApiActions.fetchSessionPageSuccess, AgendaSessionActions.sessionChanged, (state, { session }) => {
      const { zoom_webinar, zoom_meeting } = session;
      const link = [zoom_webinar, zoom_meeting].join();
      return link === state.link || !(zoom_webinar || zoom_meeting) ? state : { ...state, link, zoomEntity: undefined };
    }),
    on(AgendaSessionZoomActions.getZoomEntitySuccess, (state, { zoomEntity }) => ({ ...state, zoomEntity })),
    on(AgendaSessionZoomActions.getZoomConfigSuccess, (state, { config }) => ({ ...state, config })),
  ),
});
