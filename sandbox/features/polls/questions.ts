import type { Poll, PollGroup, PollIntermission } from '@features/engagement/polls/data/poll.model';

export const POLL_GROUP_IDS = {
  sessionFeedback: 1,
  summit: 2,
  travel: 3,
  dinner: 4,
  keynote: 5,
  abstractFeedback: 6,
  assembly: 7,
} as const;

type Question = Pick<Poll, 'id' | 'title' | 'poll_type'> & Partial<Poll>;
type Item = Question | Omit<PollIntermission, 'order'>;

function choice(
  id: number,
  title: string,
  texts: string[],
  [min_choices, max_choices]: [number, number | null] = [1, 1],
): Question {
  const choices = texts.map((text, order) => ({ id: id * 10 + order, order, text }));
  return { id, title, poll_type: 'choice', choicepoll: { id, min_choices, max_choices, choices } };
}

function text(id: number, title: string, character_limit = 280): Question {
  return { id, title, poll_type: 'text', textpoll: { id, character_limit } };
}

function rating(
  id: number,
  title: string,
  rating_style: 'stars' | 'slider',
  min_label: string,
  max_label: string,
): Question {
  const max_rating = rating_style === 'stars' ? 5 : 10;
  return {
    id,
    title,
    poll_type: 'rating',
    ratingpoll: { id, min_rating: 1, max_rating, rating_style, min_label, max_label },
  };
}

const required = (question: Question): Question => ({ ...question, required: true });

function group(id: number, title: string, items: Item[], fields: Partial<PollGroup> = {}): PollGroup {
  const ordered = items.map((item, order) => ({ ...item, order }));
  const blank = { required: false, choicepoll: null, textpoll: null, ratingpoll: null };
  return {
    id,
    title,
    polls: ordered.filter((item) => 'poll_type' in item).map((poll) => ({ ...blank, ...poll })),
    intermissions: ordered.filter((item) => !('poll_type' in item)),
    completion_message: '',
    login_required: false,
    livepollgroup: null,
    ...fields,
  };
}

/** Some polls have the same id as an intermission, because the platform numbers polls and intermissions separately. */
// prettier-ignore
export function seedPollGroups(): PollGroup[] {
  return [
    group(POLL_GROUP_IDS.sessionFeedback, 'Session feedback', [
      required(rating(11, 'How would you rate this session?', 'stars', 'Poor', 'Excellent')),
      choice(12, 'How was the level of detail?', ['Too basic', 'About right', 'Too advanced']),
      text(13, 'What will you take back to your city?'),
    ], { completion_message: '<h2>Thank you</h2><p>The speakers read every comment.</p>' }),
    group(POLL_GROUP_IDS.summit, 'How is your summit going?', [
      required(rating(21, 'How would you rate the summit so far?', 'stars', 'Disappointing', 'Outstanding')),
      choice(22, 'Which themes should get more room next year?', ['Affordable housing', 'Clean energy', 'Walking and cycling', 'Open data', 'Nature in the city'], [2, 3]),
      { id: 22, title: '<h2>Halfway there</h2><p>Two more questions, both about next year.</p>' },
      rating(23, 'How likely are you to recommend us to a colleague?', 'slider', 'Not at all', 'Certainly'),
      text(24, 'Who would you like to hear on the main stage?', 200),
    ], { completion_message: '<h2>Thank you!</h2><p>Your answers shape next year’s programme. Show this screen at the welcome desk for a coffee on us.</p>' }),
    group(POLL_GROUP_IDS.travel, 'Your journey here', [
      choice(31, 'How did you travel most of the way?', ['Train', 'Bicycle or on foot', 'Bus or tram', 'Car', 'Plane']),
      text(32, 'What would have made the journey easier?'),
    ]),
    group(POLL_GROUP_IDS.dinner, 'Closing dinner', [
      required(choice(41, 'Which main course would you like?', ['Roast celeriac with hazelnuts', 'Harbour fish stew', 'Wild mushroom pie'])),
    ], { login_required: true, completion_message: '<h2>Noted</h2><p>See you in the Boatshed at 19:30.</p>' }),
    group(POLL_GROUP_IDS.keynote, 'Streets for people', [
      choice(51, 'What would change your high street the most?', ['Wider pavements', 'Protected cycle lanes', 'More trees and shade', 'Free buses']),
      text(52, 'Describe your ideal street in one sentence', 140),
      { id: 52, title: '<h2>Eyes on the stage</h2><p>The next question follows the panel.</p>' },
      rating(53, 'How ready is your city for a car-free centre?', 'slider', 'Not at all', 'Ready today'),
      rating(54, 'How safe do you feel cycling where you live?', 'stars', 'Unsafe', 'Very safe'),
    ], { livepollgroup: 1 }),
    group(POLL_GROUP_IDS.abstractFeedback, 'Review this abstract', [
      required(rating(61, 'How useful is this work to you?', 'stars', 'Not very', 'Extremely')),
      text(62, 'Do you have a suggestion for the authors?', 500),
    ], { completion_message: '<h2>Thank you</h2><p>The authors get your comments after the summit.</p>' }),
    group(POLL_GROUP_IDS.assembly, 'Members’ assembly', [
      choice(71, 'Should the network adopt the Clean Air Charter?', ['For', 'Against', 'Abstain']),
    ], { livepollgroup: 2, login_required: true }),
  ];
}
