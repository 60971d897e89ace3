import type { MapRecord, Pindrop } from '@features/maps/data/map.model';
import { eventState } from '../../platform/event';
import { MODULE_IDS } from '../../platform/module-ids';
import { LOCATIONS } from './locations';

function pin(
  map: number,
  { id, location_name }: Pick<Pindrop, 'id' | 'location_name'>,
  x: number,
  y: number,
  color = '',
): Pindrop {
  return { id, map, location_name, x: x.toFixed(2), y: y.toFixed(2), color, is_active: true };
}

export const mapsOf = eventState(({ platform }): MapRecord[] => {
  const plan = (name: string) =>
    ({
      module: MODULE_IDS.maps,
      map_type: 'img',
      image: `${platform.apiOrigin}/pictures/maps/${name}/plan.svg`,
      google_link: '',
    }) as const;
  return [
    {
      ...plan('venue'),
      id: 1,
      location_name: 'Harbour Exchange',
      pindrops: [
        pin(1, LOCATIONS.hall, 26.4, 36, '#4338ca'),
        pin(1, LOCATIONS.studio, 59.2, 31, '#0e7490'),
        pin(1, LOCATIONS.workshop, 82.8, 31, '#c2410c'),
        pin(1, LOCATIONS.expo, 71, 62.5, '#15803d'),
        pin(1, LOCATIONS.terrace, 79.8, 83, '#4d7c0f'),
        pin(1, { id: 17, location_name: 'Registration and help desk' }, 50, 83),
        pin(1, { id: 18, location_name: 'Café: coffee all day' }, 17.4, 68, '#b45309'),
        { ...pin(1, { id: 19, location_name: 'Press room' }, 38.4, 66), is_active: false },
      ],
    },
    {
      ...plan('expo'),
      id: 2,
      location_name: 'Exhibitor stands',
      pindrops: [
        pin(2, { id: 21, location_name: 'Live microgrid demo' }, 16.7, 20.5, '#c2410c'),
        pin(2, { id: 22, location_name: 'Book a cargo bike test ride' }, 38.9, 20.5, '#0e7490'),
      ],
    },
    {
      id: 3,
      module: MODULE_IDS.maps,
      location_name: 'Getting to the venue',
      map_type: 'gmap',
      image: '',
      google_link: `${platform.thirdPartyOrigin}/outside/street-map/`,
      pindrops: [],
    },
  ];
});
