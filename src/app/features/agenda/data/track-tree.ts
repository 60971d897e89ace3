import type { Track } from './session.model';

/** A top-level track with its children. Deeper tracks are not offered. */
export interface TrackFilterNode {
  track: Track;
  children: Track[];
}

export function buildTrackTree(tracks: readonly Track[]): TrackFilterNode[] {
  const ordered = tracks.toSorted((a, b) => a.order - b.order);
  return ordered
    .filter((track) => !track.parent_track)
    .map((track) => ({ track, children: ordered.filter((child) => child.parent_track === track.id) }));
}

/**
 * Chooses a track, or takes the choice back. A parent takes its children along, and is itself chosen whenever all of
 * them are.
 */
export function toggleTrack(chosen: ReadonlySet<number>, node: TrackFilterNode, track: Track): Set<number> {
  const result = new Set(chosen);
  const choose = ({ id }: Track, isChosen: boolean) => (isChosen ? result.add(id) : result.delete(id));
  const isChosen = !chosen.has(track.id);

  choose(track, isChosen);
  if (track.id === node.track.id) {
    for (const child of node.children) choose(child, isChosen);
  } else {
    const allChosen = node.children.every(({ id }) => result.has(id));
    choose(node.track, allChosen);
  }
  return result;
}

export function isPartlyChosen(chosen: ReadonlySet<number>, { track, children }: TrackFilterNode): boolean {
  return !chosen.has(track.id) && children.some(({ id }) => chosen.has(id));
}
