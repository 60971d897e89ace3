import type { Challenge, ScoredCode } from '@features/gamification/data/gamification.model';
import { cursorPage } from '../../http/paging';
import { findByIdOr404, readBody, throwHttpError, requirePerson } from '../../http/requests';
import type { Routers } from '../../http/routers';
import type { SandboxEvent } from '../../platform/event';
import { inlinePerson, personById } from '../../platform/people';
import { challengeModulesOf, challengesOf, challengeAttemptsOf, type SandboxChallenge } from './records';

const LEADERBOARD_PAGE_SIZE = 25;

export function registerGamificationEndpoints({ api }: Routers): void {
  api.get('/challenges/', (c) => c.json(challengesOf(c.var.event).map(withoutCode)));

  api.get('/challenges/:id/', (c) => c.json(withoutCode(findByIdOr404(challengesOf(c.var.event), c.req.param('id')))));

  api.get('/challenge-attempts/', (c) => {
    const attempts = challengeAttemptsOf(c.var.event).filter(({ person }) => person === c.var.login?.person.id);
    return c.json(attempts.map(({ challenge }) => ({ challenge })));
  });

  api.get('/completed-challenges/', (c) => {
    const { id, user } = requirePerson(c);
    if (c.req.query('user') !== String(user)) throwHttpError(403, 'You may only read your own completions.');
    const completions = challengeAttemptsOf(c.var.event).filter(({ person, correct }) => person === id && correct);
    return c.json(completions.map(({ challenge, date_created }) => ({ challenge, date_created })));
  });

  api.get('/modules/:id/challenge/', (c) => c.json(findByIdOr404(challengeModulesOf(c.var.event), c.req.param('id'))));

  api.get('/modules/:id/challenge/my-progress/', (c) => {
    const player = requirePerson(c);
    const players = ranking(c.var.event, c.req.param('id'));
    const ownEntry = players.find(({ id }) => id === player.id);
    return c.json({ rank: ownEntry?.position ?? players.length + 1, score: ownEntry?.score ?? 0 });
  });

  api.get('/modules/:id/challenge/leaderboard/cursor/', (c) => {
    const { event } = c.var;
    const page = cursorPage(c, ranking(event, c.req.param('id')), LEADERBOARD_PAGE_SIZE);
    const results = page.results.map(({ id, ...entry }) => ({
      ...entry,
      person: id,
      person_inline: inlinePerson(personById(event, id)),
    }));
    return c.json({ ...page, results });
  });

  api.post('/challenges/:id/code/', async (c) => {
    const { event } = c.var;
    const player = requirePerson(c);
    const challenge = findByIdOr404(challengesOf(event), c.req.param('id'));
    const { code } = await readBody(c, { code: 'string' });

    const progress = progressOf(event, player, challenge);
    if (progress.completed) throwHttpError(400, 'You have already completed this challenge.');
    if (!progress.last_attempt) {
      if (isCodeOf(code, challenge)) return c.json(complete(event, player, challenge));
      challengeAttemptsOf(event).push({
        person: player.id,
        challenge: challenge.id,
        correct: false,
        date_created: event.now(),
      });
    }
    const { last_attempt, attempts_used } = progressOf(event, player, challenge);
    return throwHttpError(422, { last_attempt, attempts_used });
  });

  // This endpoint checks the code against all challenges of the module. A wrong code doesn't count as an attempt,
  // because it belongs to no particular challenge.
  api.post('/modules/:id/challenge/try-code/', async (c) => {
    const { event } = c.var;
    const player = requirePerson(c);
    const settings = findByIdOr404(challengeModulesOf(event), c.req.param('id'));
    if (!settings.allow_answer_all) throwHttpError(400, 'This module takes codes only on each challenge.');
    const { code } = await readBody(c, { code: 'string' });

    const matches = challengesOf(event).filter(
      (challenge) =>
        challenge.module === settings.id &&
        isCodeOf(code, challenge) &&
        !progressOf(event, player, challenge).completed,
    );
    const openChallenges = matches.filter((challenge) => !progressOf(event, player, challenge).last_attempt);
    if (openChallenges.length === 0) throwHttpError(422, { last_attempt: matches.length > 0, attempts_used: 0 });
    return c.json(openChallenges.map((challenge) => complete(event, player, challenge)));
  });
}

function withoutCode({ code, ...challenge }: SandboxChallenge): Challenge {
  return challenge;
}

function isCodeOf(code: string, challenge: SandboxChallenge): boolean {
  return code.trim().toUpperCase() === challenge.code;
}

function progressOf(event: SandboxEvent, player: { id: number }, { id, attempts_limit }: Challenge) {
  const attempts = challengeAttemptsOf(event).filter(
    ({ person, challenge }) => person === player.id && challenge === id,
  );
  return {
    completed: attempts.some(({ correct }) => correct),
    attempts_used: attempts.length,
    last_attempt: !!attempts_limit && attempts.length >= attempts_limit,
  };
}

function complete(event: SandboxEvent, player: { id: number }, challenge: Challenge): ScoredCode {
  challengeAttemptsOf(event).push({
    person: player.id,
    challenge: challenge.id,
    correct: true,
    date_created: event.now(),
  });
  event.publish('challengecompletion.create', { challenge: challenge.id });
  return { points_scored: challenge.points_awarded };
}

/**
 * Returns the module's players by score, highest first. In a tie, the player who reached the score first ranks higher.
 */
function ranking(event: SandboxEvent, moduleId: string) {
  const settings = findByIdOr404(challengeModulesOf(event), moduleId);
  const scores = new Map<number, number>();
  for (const attempt of challengeAttemptsOf(event)) {
    const { module, points_awarded } = findByIdOr404(challengesOf(event), attempt.challenge);
    if (!attempt.correct || module !== settings.id) continue;
    const score = (scores.get(attempt.person) ?? 0) + points_awarded;
    // Re-insert the player at the end, so that the map is ordered by when each player last scored. The sort below keeps
    // this order for ties.
    scores.delete(attempt.person);
    scores.set(attempt.person, score);
  }
  return [...scores].sort(([, a], [, b]) => b - a).map(([id, score], index) => ({ id, score, position: index + 1 }));
}
