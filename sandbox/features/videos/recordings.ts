const SECTIONS: Record<string, [title: string, description: string][]> = {
  Keynotes: [
    ['The century of the city', 'Why the next thirty years of building will decide the following three hundred.'],
    ['Who owns the kerb?', 'The most contested two metres in any town, and how to share them.'],
    ['A mayor’s first hundred days', 'What can be changed quickly, and what only looks as if it can.'],
    ['The quiet city', 'Noise is the pollution that nobody measures. One capital started.'],
    ['Building for ten billion', 'Materials, money and the limits of both.'],
    ['What children know about streets', 'A planner hands the drawing board to a class of nine-year-olds.'],
  ],
  'Getting around': [
    ['Cargo bikes at scale', 'From twelve bikes to a third of all parcels in the centre.'],
    ['Night trains and night buses', 'Timetables for the people who keep a city running.'],
    ['A tram in four years', 'How a mid-sized town built a line on time.'],
    ['Junctions that forgive', 'Designing for the mistakes that people really make.'],
    ['One ticket for everything', 'Ferries, buses and bikes behind a single fare.'],
  ],
  'Energy and climate': [
    ['Heat networks that pay their way', 'Lessons from Copenhagen and Glasgow.'],
    ['A battery on every block', 'Storage as a piece of neighbourhood furniture.'],
    ['The sponge district', 'Where a month of rain went in one afternoon.'],
    ['Cooling with trees', 'Which species, how many, and who waters them.'],
  ],
  Housing: [
    ['Building tall in timber', 'Eighteen storeys, and a fire chief who said yes.'],
    ['Offices into homes', 'Which buildings convert well, and which never will.'],
    ['The land trust, ten years on', 'Residents on what stayed affordable.'],
  ],
  Workshops: [
    ['Redraw a street in an hour', 'Tracing paper, a tape measure and six neighbours.'],
    ['Counting what matters', 'A field guide to footfall, shade and dwell time.'],
  ],
  'Around the harbour': [
    ['Sunrise walk on North Quay', 'The old docks, with the engineer who raised them by a metre.'],
    ['Inside the Boatshed', 'A shipyard’s second life as a workshop.'],
    ['Voices from the expo floor', 'Twelve exhibitors, one minute each.'],
  ],
};

/** The videos of the video library. Their ids start at 101. */
export const RECORDINGS = Object.entries(SECTIONS)
  .flatMap(([section, videos]) => videos.map(([title, short_description]) => ({ section, title, short_description })))
  .map((recording, index) => ({ id: 101 + index, ...recording }));
