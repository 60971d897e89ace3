import type { Challenge, ChallengeModuleSettings } from '@features/gamification/data/gamification.model';
import { CAST } from '../../platform/cast';
import { eventState } from '../../platform/event';
import { MODULE_IDS } from '../../platform/module-ids';
import { peopleOf } from '../../platform/people';
import { pictures } from '../../platform/pictures';
import { seededRandom } from '../../platform/random';

/** Never return the whole record to a client, because it contains the code that completes the challenge. */
export interface SandboxChallenge extends Challenge {
  code: string;
}

/** A person's attempt to complete a challenge with a code. */
export interface StoredAttempt {
  person: number;
  challenge: number;
  correct: boolean;
  date_created: string;
}

const SEEDS = [
  {
    title: 'Check in at the welcome desk',
    code: 'HELLO',
    points: 10,
    text: 'Collect your badge in the foyer. The code is on the back of your lanyard.',
  },
  {
    title: 'Ride a cargo bike',
    code: 'PEDAL',
    points: 40,
    text: 'Veloway has a test track on the quay. Finish one lap with the load still on board, and the marshal will give you the code.',
  },
  {
    title: 'Solve the harbour riddle',
    code: 'TIDE',
    points: 75,
    limit: 3,
    text: 'I come in twice a day without a ticket, and go out twice a day without saying goodbye. <strong>What am I?</strong>',
  },
  {
    title: 'Find the rooftop garden',
    code: 'CANOPY',
    points: 50,
    text: 'Take the stairs behind Canal Studio to the very top. The code hangs from the oldest tree.',
  },
  {
    title: 'Power a street lamp',
    code: 'WATT',
    points: 35,
    text: 'Keep the lamp at the Brightgrid Energy stand alight for thirty seconds, by leg power alone.',
  },
  {
    title: 'Name the neighbourhood',
    code: '15',
    points: 60,
    limit: 1,
    text: 'In the neighbourhood of this morning’s workshop, how many minutes away is everything you need? You have one try.',
  },
  {
    title: 'Refill, don’t rebuy',
    code: 'REFILL',
    points: 15,
    text: 'Top up your bottle at any Northwater fountain and read the tap.',
  },
  {
    title: 'Catch the night train',
    code: 'SLEEPER',
    points: 45,
    text: 'Step into Lumen Transit’s cabin on the Expo Floor and look under the pillow.',
  },
  {
    title: 'The lighthouse keeper’s secret',
    code: 'BEACON',
    points: 100,
    hidden: true,
    text: 'You found the one that is on no list.',
  },
];

export const challengesOf = eventState((event) =>
  SEEDS.map(({ title, code, points, limit = 0, hidden = false, text }, index): SandboxChallenge => ({
    id: index + 1,
    module: MODULE_IDS.challenges,
    title,
    description: `<p>${text}</p>`,
    image: hidden ? '' : pictures(event).scene(title),
    points_awarded: points,
    attempts_limit: limit,
    hidden,
    code,
  })),
);

export const challengeModulesOf = eventState((): ChallengeModuleSettings[] => [
  {
    id: MODULE_IDS.challenges,
    allow_answer_all: true,
    share_stats_for_all: false,
    presenter_blurb: `<h2>The Horizon Trail</h2>
      <p>Codes are hidden all over the harbour. Find them, enter them here and climb the leaderboard.</p>
      <ul>
        <li>Open a challenge for its clue, or tap <strong>Enter Code</strong> wherever you spot one.</li>
        <li>Some challenges allow only a few attempts, and one is on no list at all.</li>
        <li>When scores are level, whoever got there first leads.</li>
      </ul>
      <p>The top three win a folding bike, presented at the closing session.</p>`,
    challenge_ordering: { order_by: 'custom', fields: [] },
    challenges: [1, 3, 2, 4, 6, 5, 8, 7],
  },
]);

/** Oldest first. Maya has completed some challenges, and Tom and Priya none. */
export const challengeAttemptsOf = eventState((event): StoredAttempt[] => {
  const date_created = event.at(-1, '14:07');
  const completions = (person: number, challenges: number[]) =>
    challenges.map((challenge) => ({ person, challenge, correct: true, date_created }));

  const others = peopleOf(event)
    .filter(({ id }) => id > CAST.priya.id)
    .flatMap(({ id }) => {
      const random = seededRandom(`challenges-${id}`);
      const completed = challengesOf(event).filter(({ hidden }) => random.chance(hidden ? 0.04 : 0.25));
      return completions(
        id,
        completed.map((challenge) => challenge.id),
      );
    });
  return [...completions(CAST.maya.id, [1, 4, 5, 8, 7]), ...others];
});
