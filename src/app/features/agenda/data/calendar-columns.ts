import { GroupSessionsByEnum } from './agenda.model';
import type { SessionListItem, Track } from './session.model';

const NO_LOCATION = 'AGENDA_CALENDAR_NO_LOCATION';
const NO_FILTERS = 'AGENDA_CALENDAR_NO_FILTERS';

type Groupable = Pick<SessionListItem, 'location' | 'tracks'>;

export interface SessionColumn<Session> {
  /**
   * The name of a location or track. The column for sessions without a location or track comes last, and has a
   * translation key instead.
   */
  title: string;
  sessions: Session[];
}

/** Returns a column for each location or top-level track with sessions. A session can be in several columns. */
export function groupIntoColumns<Session extends Groupable>(
  sessions: readonly Session[],
  groupBy: string | undefined,
  offeredTracks: readonly Track[],
): SessionColumn<Session>[] {
  const topLevel = new Set(offeredTracks.filter((track) => !track.parent_track).map(({ id }) => id));
  const byTrack = groupBy === GroupSessionsByEnum.filters;
  const namesOf = ({ tracks, location }: Session) =>
    byTrack
      ? tracks.filter(({ id }) => topLevel.has(id)).map(({ name }) => name)
      : (location ?? []).map(({ location_name }) => location_name);

  const byName = new Map<string, Session[]>();
  const unnamed: Session[] = [];
  for (const session of sessions) {
    const names = new Set(namesOf(session).filter(Boolean));
    if (names.size === 0) unnamed.push(session);
    for (const name of names) byName.set(name, (byName.get(name) ?? []).concat(session));
  }

  const columns = [...byName].map(([title, sessions]) => ({ title, sessions })).sort(byLowerCaseTitle);
  return unnamed.length > 0 ? [...columns, { title: byTrack ? NO_FILTERS : NO_LOCATION, sessions: unnamed }] : columns;
}

/** Returns the names of the session's locations, or a translation key if the session has no location. */
export function joinLocationNames({ location }: Pick<SessionListItem, 'location'>): string {
  return location?.map(({ location_name }) => location_name).join(', ') || NO_LOCATION;
}

function byLowerCaseTitle(a: { title: string }, b: { title: string }): number {
  const first = a.title.toLowerCase();
  const second = b.title.toLowerCase();
  return Number(first > second) - Number(first < second);
}
