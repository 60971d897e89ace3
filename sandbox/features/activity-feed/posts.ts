/** In `text`, "@12" mentions the person with the id 12. */
export type CommentSeed = [author: number, text: string, replies?: CommentSeed[]];

export interface PostSeed {
  author: number;
  text: string;
  photo?: boolean;
  video?: number;
  comments?: CommentSeed[];
}

/** Newest first. */
export const POSTS: PostSeed[] = [
  {
    author: 3,
    text: '<p>Standing room only for <strong>Streets for people</strong>. @4 just showed a junction that went from 40,000 cars a day to a playground in three summers.</p>',
    photo: true,
    comments: [
      [2, 'The before and after got an actual gasp in row C.', [[3, 'I think that was me.']]],
      [9, 'Does anyone know whether the slides will be shared?', [[4, 'They will be under Documents by lunchtime.']]],
      [1, '@3 let us compare notes at the break, we have the same junction at home.'],
    ],
  },
  {
    author: 1,
    text: '<p>Three things I am taking home from yesterday:</p><ol><li>Pilot in paint, then build in stone</li><li>Count people, not vehicles</li><li>Ask the night shift what <em>they</em> need</li></ol>',
    comments: [[14, 'Number three deserves its own session.']],
  },
  {
    author: 28,
    text: '<p>Missed the opening film? Here it is. Come and find us on the Expo Floor afterwards.</p>',
    video: 1,
  },
  {
    author: 12,
    text: '<p>Our open data on summer street temperatures is live: https://data.horizoncities.example/heat. Tell us what you build with it.</p>',
    comments: [[41, 'Already mapping it against our tree survey.']],
  },
  {
    author: 2,
    text: '<p>Sunrise from the harbour run. Eleven of us made it. Same time tomorrow, main entrance.</p>',
    photo: true,
  },
  { author: 46, text: "<p>I've just checked into the event!</p>" },
  {
    author: 7,
    text: '<p>Two places have come free in the neighbourhood workshop. Bring a pencil and strong opinions about parking.</p>',
  },
  {
    author: 53,
    text: '<p>Found: a green notebook full of beautiful bridge sketches. It is waiting at the registration desk.</p>',
    comments: [[19, 'Mine! Thank you, that is a year of work.']],
  },
];

/** The topics of generated posts. Each of these posts combines a topic with one of the `REMARKS`. */
export const TOPICS = [
  'district heating',
  'school streets',
  'timber housing',
  'flood parks',
  'night buses',
  'cargo bikes',
  'urban forests',
];

export const REMARKS = [
  (topic: string) => `Is anyone else here working on ${topic}? I would love to swap notes over coffee.`,
  (topic: string) => `The best question of the day was about ${topic}: who looks after it in twenty years?`,
  (topic: string) => `Came for one talk, left with a whole plan for <strong>${topic}</strong>.`,
  (topic: string) => `We have five years of figures on ${topic} and are glad to share them. Say hello.`,
  (topic: string) =>
    `A table by the windows has turned into an unofficial meet-up on ${topic}. There are spare chairs.`,
  (topic: string) => `What finally won over your council on ${topic}? Asking for a city of 200,000.`,
];

export const ANSWERS = [
  'Count me in.',
  'We tried this last year, happy to talk.',
  'Could not agree more.',
  'Sending you a meeting request.',
];
