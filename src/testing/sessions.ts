import type { SessionListItem, Track } from '@features/agenda/data/session.model';

export function newTrack(id: number, fields: Partial<Track> = {}): Track {
  return { id, name: `Track ${id}`, bg_colour: '', parent_track: null, order: id, ...fields };
}

export function newLocation(id: number, location_name = `Room ${id}`) {
  return { id, location_name, is_active: true };
}

/** Returns a session as the server lists it, but only with the fields that the tested functions and reducers read. */
export function newSession(id: number, fields: Partial<SessionListItem> = {}): SessionListItem {
  const start = new Date(2030, 4, 1, 9).toISOString();
  return { id, title: `Session ${id}`, start, end: start, tracks: [], location: [], ...fields } as SessionListItem;
}
