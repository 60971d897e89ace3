import type { SessionPlaces } from './session.model';

/** `undefined` if the session has no limit, and 0 if it is overbooked. */
export function placesLeft({ capacity, remaining_places }: Omit<SessionPlaces, 'id'>): number | undefined {
  return capacity ? Math.max(0, remaining_places) : undefined;
}
