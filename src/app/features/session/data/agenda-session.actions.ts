import type { Document } from '@core/api/models/document.model';
import type { AgendaModuleSettings } from '@features/agenda/data/agenda.model';
import type { SessionRecord } from '@features/agenda/data/session.model';
import type { LiveStream } from '@features/media/live-stream/data/live-stream.model';
import type { PlaybackTokens } from '@features/media/video/data/video.model';
import type { SessionTab } from '@features/session-layout/ui/session-tab.model';
import { createActionGroup, emptyProps, props } from '@ngrx/store';
import type { NowNextResponse } from '../now-next/data/now-next.model';

/**
 * The dialog that asks for confirmation before the user leaves the page. `title` and `message` are translation keys.
 */
export interface ConfirmNavigationConfig {
  title: string;
  message: string;
}

export const AgendaSessionActions = createActionGroup({
  source: 'Agenda Session',
  events: {
    'Enter Page': props<{ sessionId: number; moduleId: number }>(),
    /** Also dispatched before "Enter Page" if the current page switches to another session. */
    'Leave Page': emptyProps(),
    'Change Tab': props<{ newTab: SessionTab | null }>(),
    'Toggle Schedule': props<{ session: SessionRecord }>(),
    'Open Person': props<{ personId: number }>(),
    'Open Document': props<{ document: Document }>(),
    /** A reload has found changes to the session other than to its live stream. */
    'Session Changed': props<{ session: SessionRecord }>(),
    /**
     * Set `isFromMessage` if a realtime message has reported the change. All clients get that message simultaneously,
     * so they stagger their requests.
     */
    'Realtime Live Stream Update': props<{ liveStream: LiveStream; isFromMessage?: boolean }>(),
    'Join Meeting': emptyProps(),
    'Join Meeting Success': emptyProps(),
    'Join Meeting Failure': props<{ error: unknown }>(),
    'Join Embedded Meeting': emptyProps(),
    'Join Embedded Meeting Success': props<{ url: string }>(),
    'Join Embedded Meeting Failure': props<{ error: unknown }>(),
    'Join Rondelo Room': emptyProps(),
    'Add Confirm Dialog': props<{ config: ConfirmNavigationConfig }>(),
    'Fetch Now Next': emptyProps(),
    'Leave Session': emptyProps(),
  },
});

export const AgendaApiActions = createActionGroup({
  source: 'Agenda Api',
  events: {
    'Fetch Session Page Success': props<{ session: SessionRecord; module: AgendaModuleSettings }>(),
    'Fetch Session Page Failure': props<{ error: unknown }>(),
    'Session Not In Agenda': props<{ sessionId: number; moduleId: number }>(),
    'Fetch Playback Tokens Success': props<{ playbackTokens: PlaybackTokens }>(),
    'Fetch Playback Tokens Failure': props<{ error: string }>(),
    'Fetch Now Next Success': props<{ response: NowNextResponse }>(),
    'Fetch Now Next Failure': props<{ error: unknown }>(),
  },
});
