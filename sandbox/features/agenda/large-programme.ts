import type { Location } from '@features/maps/data/location.model';
import { cycle, seededRandom } from '../../platform/random';
import { TRACKS } from './programme';

const SLOTS_IN_A_DAY = 20;
const ANGLES = ['Rethinking', 'Financing', 'Measuring', 'Governing', 'Scaling up', 'Designing', 'The future of'];
const TOPICS = ['night buses', 'heat networks', 'social housing', 'street trees', 'open data', 'flood defences'];
const CITIES = ['Lisbon', 'Nairobi', 'Seoul', 'Bogotá', 'Vienna', 'Melbourne', 'Glasgow', 'Montréal', 'Rotterdam'];

/** Returns the sessions of five days, of which today is the third. Each room has twenty sessions a day. */
export function largeProgramme(roomCount: number) {
  const random = seededRandom('programme');
  const rooms = Array.from({ length: roomCount }, (_, index): Location => ({
    id: 101 + index,
    location_name: `Room ${101 + index}`,
    is_active: true,
    model_type: 'StaticText',
  }));
  const clock = (minutes: number) => `${Math.floor(minutes / 60)}:${minutes % 60}`;

  return [-2, -1, 0, 1, 2].flatMap((day) =>
    Array.from({ length: SLOTS_IN_A_DAY * roomCount }, (_, index) => {
      const start = 8 * 60 + Math.floor(index / roomCount) * 40;
      return {
        day,
        from: clock(start),
        to: clock(start + random.pick([35, 40, 40, 60])),
        title: `${random.pick(ANGLES)} ${random.pick(TOPICS)}`,
        subtitle: `Lessons from ${random.pick(CITIES)}`,
        location: [cycle(rooms, index)],
        tracks: [cycle(Object.values(TRACKS), index)],
      };
    }),
  );
}
