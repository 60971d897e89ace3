import type { SessionPlaces } from './session.model';

/** Nothing for a session that holds any number of people. One with more people than places has none left. */
export function placesLeft({ capacity, remaining_places }: Omit<SessionPlaces, 'id'>): number | undefined {
  return capacity ? Math.max(0, remaining_places) : undefined;
}
