import type { SessionRecord, Track } from '@features/agenda/data/session.model';
import type { LOCATIONS } from '../maps/locations';

const track = (id: number, name: string, bg_colour: string, parent_track: number | null = null): Track => ({
  id,
  name,
  bg_colour,
  parent_track,
  order: id,
});

export const TRACKS = {
  keynote: track(1, 'Keynote', '#e0e7ff'),
  mobility: track(2, 'Mobility', '#cffafe'),
  cycling: track(3, 'Cycling', '#ccfbf1', 2),
  transit: track(4, 'Transit', '#dbeafe', 2),
  energy: track(5, 'Energy', '#fef3c7'),
  housing: track(6, 'Housing', '#ffe4e6'),
  nature: track(7, 'Nature', '#dcfce7'),
  data: track(8, 'Data', '#f3e8ff'),
};

type Room = keyof typeof LOCATIONS;
type Theme = keyof typeof TRACKS;

export type Slot = [
  times: `${string}-${string}`,
  title: string,
  subtitle: string,
  rooms: Room[],
  themes: Theme[],
  extras?: Partial<SessionRecord>,
];

const BREAK = { list_row_bk_colour: '#e8ebf3', list_row_text_colour: '#33384d', speakers: [], chat_enabled: false };
const SOCIAL = { ...BREAK, list_row_bk_colour: '#191740', list_row_text_colour: '#ffffff' };
const places = (capacity: number, remaining_places: number) => ({ capacity, remaining_places });

/** A list of sessions for each of three days: yesterday (ids from 101), today (from 201) and tomorrow (from 301). */
// prettier-ignore
export const PROGRAMME: Slot[][] = [
  [
    ['08:30-09:30', 'Registration and coffee', '', ['expo'], [], BREAK],
    ['09:30-10:30', 'The century of the city', 'Opening keynote', ['hall'], ['keynote']],
    ['11:00-12:00', 'What a bus lane is really worth', 'Ten years of evidence from six cities', ['hall'], ['mobility', 'transit'], { survey: 1 }],
    ['11:00-12:30', 'Mapping heat, street by street', 'A hands-on workshop with open sensors', ['workshop'], ['data', 'nature'], places(30, 4)],
    ['11:15-12:00', 'Homes above the high street', 'Bringing empty upper floors back to life', ['studio'], ['housing']],
    ['12:30-13:30', 'Lunch', '', ['expo', 'terrace'], [], BREAK],
    ['13:30-14:30', 'Who owns the grid?', 'Community energy at city scale', ['hall'], ['energy']],
    ['13:30-14:15', 'Rivers back in daylight', 'Uncovering buried streams', ['studio'], ['nature']],
    ['15:00-16:00', 'Mayors in conversation', 'The decisions we would take again', ['hall'], ['keynote'], { survey: 1 }],
    ['17:30-19:30', 'Welcome reception', 'Drinks above the harbour', ['terrace'], [], SOCIAL],
  ],
  [
    ['08:00-08:45', 'Sunrise ride along the docks', 'Bikes and helmets provided', ['quay'], ['cycling'], places(25, 0)],
    ['09:00-09:45', 'Designing for the next flood', 'Morning keynote', ['hall'], ['keynote', 'nature'], { survey: 1 }],
    ['10:00-11:00', 'Streets for people', 'How three capitals took back their centres', ['hall'], ['mobility', 'cycling'], { qanda: 1, livepoll: 1, survey: 1 }],
    ['10:00-11:30', 'The fifteen-minute neighbourhood', 'Redraw a real district in small teams', ['workshop'], ['housing'], places(40, 10)],
    ['10:30-11:15', 'Heat networks that pay their way', 'Lessons from Copenhagen and Glasgow', ['studio'], ['energy']],
    ['11:30-12:30', 'Open data, closed doors', 'Privacy in the measured city', ['hall'], ['data'], { qanda: 2 }],
    ['11:45-12:30', 'Building tall in timber', 'Cost, carbon and fire safety', ['studio'], ['housing']],
    ['12:30-13:30', 'Lunch', '', ['expo', 'terrace'], [], BREAK],
    ['13:30-14:30', 'Night trains and night buses', 'Transit for those who keep the city running', ['hall'], ['mobility', 'transit']],
    ['13:30-15:00', 'Plant a pocket forest', 'Soil, species and stewardship', ['workshop'], ['nature'], places(24, 7)],
    ['14:00-14:45', 'A battery on every block', 'Storage and the neighbourhood grid', ['studio'], ['energy', 'data']],
    ['15:15-16:15', 'Can we afford affordable housing?', 'A debate', ['hall'], ['housing']],
    ['16:30-17:00', 'Ask the speakers', 'An open call for online attendees', [], []],
    ['20:00-00:30', 'Summit dinner and harbour lights', 'Music until late', ['terrace'], [], { ...SOCIAL, ...places(200, 38) }],
  ],
  [
    ['09:00-09:45', 'A city for eight- and eighty-year-olds', 'Morning keynote', ['hall'], ['keynote']],
    ['10:00-11:00', 'Freight without fumes', 'Cargo bikes, barges and micro-hubs', ['hall'], ['mobility', 'cycling']],
    ['10:00-11:30', 'Budgets by the people', 'Run a participatory budget in ninety minutes', ['workshop'], ['data'], places(36, 21)],
    ['10:15-11:00', 'Retrofit, one terrace at a time', 'Warm homes without moving out', ['studio'], ['energy', 'housing']],
    ['11:30-12:15', 'Start-up showcase', 'Eight ideas, five minutes each', ['expo'], []],
    ['12:30-13:30', 'Lunch', '', ['expo', 'terrace'], [], BREAK],
    ['13:30-15:00', 'Walking tour of the flood defences', 'Step-free, about three kilometres', ['quay'], ['nature'], places(20, 3)],
    ['15:30-16:30', 'What we take home', 'Closing keynote and awards', ['hall'], ['keynote']],
  ],
];
