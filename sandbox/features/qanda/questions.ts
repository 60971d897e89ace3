// prettier-ignore
export const QUESTIONS: [qanda: number, votes: number, text: string][] = [
  [1, 42, 'Shopkeepers feared losing trade when the parking went. What did takings look like a year later?'],
  [1, 35, 'How do you keep a car-free centre open to people who cannot walk or cycle far?'],
  [1, 27, 'Did the traffic really disappear, or did it move to the poorer streets around the ring road?'],
  [1, 19, 'Which did more for public opinion: the consultation or the summer trial?'],
  [1, 14, 'What happened to ambulance and fire response times?'],
  [1, 11, 'How are deliveries handled now, and who pays for the micro-hubs?'],
  [1, 8, 'We are a town of 60,000 with one planner. Where would you start?'],
  [1, 5, 'Have rents risen along the new boulevards, and what did you do about it?'],
  [1, 1, 'Who clears the cycle lanes when it snows?'],
  [1, 0, 'Is there a measure that you would reverse if you could?'],
  [2, 12, 'Can footfall data ever be anonymous in a street with only a few homes?'],
  [2, 9, 'Who owns the readings when a contractor installs the sensors?'],
  [2, 4, 'Has any city switched a system off because residents asked it to?'],
  [3, 23, 'Which decision cost you the most votes, and would you take it again?'],
  [3, 16, 'What one power would you ask your national government to hand over?'],
  [3, 7, 'How do you make a thirty-year plan survive a four-year term?'],
];
