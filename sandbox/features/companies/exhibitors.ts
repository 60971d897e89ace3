import type { CompanyGroup } from '@features/companies/data/company.model';

const group = (serial: number, label: string): CompanyGroup => ({
  uuid: `c0000000-0000-4000-8000-00000000000${serial}`,
  label,
});

export const COMPANY_GROUPS = {
  partners: group(1, 'Headline partners'),
  mobility: group(2, 'Mobility'),
  climate: group(3, 'Energy and climate'),
  building: group(4, 'Homes and materials'),
  civic: group(5, 'Government and research'),
};

interface Exhibitor {
  colour: string;
  /** Without an accent colour, the company's page uses the event's colours. */
  accent?: string;
  groups: (keyof typeof COMPANY_GROUPS)[];
  pitch: string;
  demo: string;
}

/** In the order of `EMPLOYERS`. */
// prettier-ignore
export const EXHIBITORS: Exhibitor[] = [
  { colour: '#b4430e', accent: '#7c2d12', groups: ['partners', 'climate'], pitch: 'We build neighbourhood batteries and heat networks that keep power, and what it earns, in the streets that make it. Forty districts already run on them.', demo: 'Balance a live microgrid against the evening peak' },
  { colour: '#0b6a86', accent: '#134e4a', groups: ['partners', 'mobility'], pitch: 'Shared bikes and cargo bikes for the whole city, outer estates included. We plan the docks with residents and publish every trip as open data.', demo: 'Test rides on the quay, every hour' },
  { colour: '#14663b', accent: '#4d6b12', groups: ['partners', 'climate'], pitch: 'We map where summer heat hurts most, plant the trees that will cool those streets, and look after them for their first ten years.', demo: 'See your own street through a heat camera' },
  { colour: '#1d4ed8', groups: ['climate'], pitch: 'Rain gardens, storage squares and sensors that let a neighbourhood soak up a cloudburst instead of sending it to the sewer.', demo: 'Flood a model district, then save it' },
  { colour: '#9d174d', accent: '#6b21a8', groups: ['building'], pitch: 'A not-for-profit developer of timber homes at rents tied to local wages, designed with the people who will live in them.', demo: 'Walk through a full-size family flat' },
  { colour: '#6d28d9', accent: '#3730a3', groups: ['mobility'], pitch: 'Timetables, ticketing and on-demand night buses for cities that want public transport to be the obvious choice at any hour.', demo: 'Redraw a bus network in five minutes' },
  { colour: '#0f766e', groups: ['civic'], pitch: 'Open-source tools for consultations and participatory budgets, used by two million residents in nineteen languages.', demo: 'Vote on how to spend a million' },
  { colour: '#854d0e', accent: '#44403c', groups: ['building'], pitch: 'We turn demolition rubble and excavated clay into certified blocks with a fifth of the carbon of concrete.', demo: 'Press a brick to take home' },
  { colour: '#be123c', accent: '#1f2937', groups: ['mobility'], pitch: 'Micro-hubs and electric barges that take delivery vans out of historic centres without slowing a single parcel.', demo: 'Follow a parcel from barge to doorstep' },
  { colour: '#334155', groups: ['civic', 'building'], pitch: 'A design and research studio that tests street changes with paint and planters before a city pours any concrete.', demo: 'Twelve streets, before and after' },
  { colour: '#155e75', groups: ['civic'], pitch: 'Your host city. Come and see how the old docks are becoming a district of six thousand homes, and tell us what we have missed.', demo: 'The harbour master plan as a scale model' },
  { colour: '#86198f', accent: '#1e3a8a', groups: ['civic'], pitch: 'Independent research on what makes cities healthy and fair, and the publisher of the yearly State of the Cities report.', demo: 'Compare your city with three hundred others' },
];
