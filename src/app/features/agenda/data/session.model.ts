import type { SessionModel, WireValue } from '@core/api/models/api-models';
import type { Document } from '@core/api/models/document.model';
import type { PersonInline } from '@core/people/person-inline.model';
import type { Location } from '@features/maps/data/location.model';
import type { LiveStream } from '@features/media/live-stream/data/live-stream.model';
import type { Video } from '@features/media/video/data/video.model';

export interface Track {
  id: number;
  name: string;
  bg_colour: string;
  parent_track: number | null;
  order: number;
}

export interface SessionListItem {
  id: number;
  title: string;
  subtitle: string;
  start: string;
  end: string;
  hide_start_time: boolean;
  hide_end_time: boolean;
  /** `null` or 0 if there is no limit. */
  capacity: number | null;
  remaining_places: number;
  list_row_bk_colour: string;
  list_row_text_colour: string;
  tile_image: string | null;
  location: Location[] | null;
  location_name: string;
  tracks: Track[];
  speakers: unknown[];
  chat_enabled: boolean;
  livestream: number | LiveStream | null;
  video: number | Video | null;
  qanda: number | null;
  livepoll: number | null;
}

/** A session in full, with every relation expanded. */
export interface SessionRecord extends SessionListItem {
  /** The id of the agenda module that holds the session. */
  agenda: number;
  description: string;
  speakers: PersonInline[];
  documents: Document[];
  participant_groups: { title: string; people: PersonInline[] }[];
  cover_toggle: WireValue<typeof SessionModel.CoverToggleEnum>;
  cover_colour: string;
  cover_image: string | null;
  image_url: string | null;
  sponsor_banner_image: string | null;
  livestream: LiveStream | null;
  video: Video | null;
  simulive_enabled: boolean;
  zoom_meeting: number | null;
  zoom_webinar: number | null;
  video_call: number | null;
  video_call_display: WireValue<typeof SessionModel.VideoCallDisplayEnum>;
  rondelo_room: number | null;
  notes_enabled: boolean;
  /** The id of the poll group in the feedback tab. */
  survey: number | null;
}

/** The details that a session card loads when the user expands it. */
export type ExpandedSession = Pick<SessionRecord, 'id' | 'speakers' | 'documents'>;

export interface SessionWithExpanded<Row = SessionListItem> {
  slim: Row;
  expanded?: ExpandedSession;
}

/** A session's capacity and free places. Adding the session to the user's schedule takes up a place. */
export type SessionPlaces = Pick<SessionListItem, 'id' | 'capacity' | 'remaining_places'>;
