import type { Location } from '@features/maps/data/location.model';

const VENUE_MAP = 1;

const pin = (id: number, location_name: string): Location => ({
  id,
  location_name,
  is_active: true,
  model_type: 'Pindrop',
  map: VENUE_MAP,
});

/** The sessions' locations. Their ids must differ from the ids of all maps and of all other pins. */
export const LOCATIONS = {
  hall: pin(11, 'Harbour Hall'),
  studio: pin(12, 'Canal Studio'),
  workshop: pin(13, 'The Boatshed'),
  expo: pin(14, 'Expo Floor'),
  terrace: pin(15, 'Roof Terrace'),
  quay: { id: 16, location_name: 'North Quay', is_active: true, model_type: 'StaticText' },
} satisfies Record<string, Location>;
