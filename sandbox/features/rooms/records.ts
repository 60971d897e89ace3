import type { RondeloRoom } from '@features/video-calls/rooms/data/rondelo.model';
import { eventState } from '../../platform/event';
import { pictures } from '../../platform/pictures';

export const roomsOf = eventState((event): RondeloRoom[] => [
  {
    id: 1,
    name: 'The Atrium Lounge',
    description: 'Drop in between sessions and see who else is around.',
    display_start: false,
    display_end: false,
    poster_image: pictures(event).scene('atrium'),
    primary_colour: '#1f4e79',
  },
  {
    id: 2,
    name: 'Mobility Roundtable',
    description: 'Planners and operators compare notes on low-traffic neighbourhoods.',
    start: event.at(0, '12:30'),
    end: event.at(0, '13:30'),
    display_start: true,
    display_end: true,
    poster_image: pictures(event).scene('mobility'),
    logo_image: pictures(event).logo('Veloway', '#1b5e4b'),
    primary_colour: '#1b5e4b',
  },
  {
    id: 3,
    name: 'Founders Meet Funders',
    description: 'Five-minute conversations between urban start-ups and investors.',
    start: event.at(1, '09:00'),
    display_start: true,
    display_end: false,
    poster_image: pictures(event).scene('founders'),
    logo_image: pictures(event).logo('Atlas Urban Lab', '#5b2c83'),
    primary_colour: '#5b2c83',
  },
]);
