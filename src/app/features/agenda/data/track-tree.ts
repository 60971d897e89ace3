import type { Track } from './session.model';

/** A top-level track with its children. The filter omits deeper levels. */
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
 * Returns the selection after the user has tapped a track, which also toggles the track's children. A parent is
 * selected only if all its children are selected.
 */
export function toggleTrack(selected: ReadonlySet<number>, node: TrackFilterNode, track: Track): Set<number> {
  const result = new Set(selected);
  const setSelected = ({ id }: Track, isSelected: boolean) => (isSelected ? result.add(id) : result.delete(id));
  const isSelected = !selected.has(track.id);

  setSelected(track, isSelected);
  if (track.id === node.track.id) {
    for (const child of node.children) setSelected(child, isSelected);
  } else {
    const areAllSelected = node.children.every(({ id }) => result.has(id));
    setSelected(node.track, areAllSelected);
  }
  return result;
}

export function isPartlySelected(selected: ReadonlySet<number>, { track, children }: TrackFilterNode): boolean {
  return !selected.has(track.id) && children.some(({ id }) => selected.has(id));
}
