import type { SessionPlaces } from './session.model';

/** `undefined` if the session has no limit. If it has more people than places, 0 places are left. */
export function placesLeft({ capacity, remaining_places }: Omit<SessionPlaces, 'id'>): number | undefined {
  return capacity ? Math.max(0, remaining_places) : undefined;
}
