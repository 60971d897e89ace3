export const TAGS = [
  ['Mobility', '#cffafe', '#155e75'],
  ['Energy', '#fef3c7', '#854d0e'],
  ['Housing', '#ffe4e6', '#9f1239'],
  ['Nature', '#dcfce7', '#166534'],
  ['Data', '#ede9fe', '#5b21b6'],
  ['Health', '#ffedd5', '#9a3412'],
] as const;

export interface Study {
  /** Plain ASCII, as the poster's PDF requires. */
  title: string;
  /** The study's main result. Plain ASCII, like the title. */
  finding: string;
  summary: string;
  tags: (typeof TAGS)[number][0][];
}

const study = (title: string, finding: string, summary: string, ...tags: Study['tags']): Study => ({
  title,
  finding,
  summary,
  tags,
});

// prettier-ignore
export const STUDIES = [
  study('Street trees and summer heat', 'Shaded streets were 4 degrees cooler', 'Two summers of readings from 140 lamp posts show where a canopy cools the most, and how long a young tree takes to matter.', 'Nature', 'Health'),
  study('School streets, one year on', 'Walking to school rose by a third', 'What happened when eighteen schools closed their road at the start and end of the day.', 'Mobility', 'Health'),
  study('Heat from the metro', 'One tunnel warms 1,300 homes', 'Waste heat from a ventilation shaft, piped to the estate above it.', 'Energy'),
  study('Who lives in converted offices?', 'Daylight decides who stays', 'Interviews with 220 households in former office blocks, set against floor plans, rents and the time that each household stayed before it moved on.', 'Housing', 'Health', 'Data'),
  study('Counting cyclists without cameras', 'Kerb sensors match manual counts', 'A pressure strip that costs less than a bicycle.', 'Mobility', 'Data'),
  study('Rain gardens under pressure', 'Run-off fell by 62 per cent', 'Nine planted verges through the wettest winter on record.', 'Nature'),
  study('Sharing a solar roof', 'Tenants saved a fifth on bills', 'A billing model for blocks of flats, tried with three landlords and their tenants.', 'Energy', 'Housing'),
  study('The last bus home', 'Night services widen the job market', '', 'Mobility'),
  study('Swifts in new buildings', 'Half of all nest bricks were taken', 'A five-year survey of a planning condition that costs almost nothing.', 'Nature', 'Housing'),
  study('Mapping quiet', 'One in four lives far from calm', 'Residents carried sound meters for a month and marked the places where they go to rest.', 'Data', 'Health'),
  study('Timber after twenty years', 'Upkeep costs matched concrete', 'Maintenance records of the first tall timber blocks.', 'Housing'),
  study('Parcel lockers and van miles', 'Lockers cut van trips by 28 per cent', 'Delivery data from four carriers, pooled for the first time.', 'Mobility', 'Data'),
  study('Street lights that dim', 'Half the power, no more crime', 'Three years of adaptive lighting in two boroughs.', 'Energy', 'Data'),
  study('Benches and loneliness', 'A seat every 100 metres gets people out', 'Walking diaries of 300 residents over the age of seventy.', 'Health'),
];
