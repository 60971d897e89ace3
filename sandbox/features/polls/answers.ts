import type { Poll, PollAnswer } from '@features/engagement/polls/data/poll.model';
import { findByIdOr404, valueOr404, readBody, throwHttpError, requirePerson } from '../../http/requests';
import type { Routers } from '../../http/routers';
import type { SandboxEvent } from '../../platform/event';
import type { Login } from '../../platform/logins';
import {
  livePollGroupsOf,
  pollById,
  pollGroupsOf,
  pollResponsesOf,
  proxyResponsesOf,
  voteAllowancesOf,
  type StoredResponse,
} from './records';

function reject(reason: string): never {
  return throwHttpError(400, { non_field_errors: [reason] });
}

function responsesBy(event: SandboxEvent, login: Login | undefined, anonymousId?: string | null): StoredResponse[] {
  return pollResponsesOf(event).filter(({ person, anonymous_id }) =>
    login ? person === login.person.id : !!anonymousId && anonymous_id === anonymousId,
  );
}

function allowedVotesOf(event: SandboxEvent, login: Login | undefined, pollId: number): number {
  return voteAllowancesOf(event).find(({ poll, person }) => poll === pollId && person === login?.person.id)?.votes ?? 1;
}

function proxyVotesOf(event: SandboxEvent, personId: number, pollId: number) {
  return proxyResponsesOf(event).filter(({ poll, person }) => poll === pollId && person === personId);
}

function isValidAnswer({ choicepoll, textpoll, ratingpoll }: Poll, answer: unknown): answer is PollAnswer {
  if (textpoll) return typeof answer === 'string' && answer.length <= textpoll.character_limit;
  if (ratingpoll)
    return typeof answer === 'number' && answer >= ratingpoll.min_rating && answer <= ratingpoll.max_rating;
  return Array.isArray(answer) && answer.every((id) => choicepoll?.choices.some((choice) => choice.id === id));
}

/** Returns the poll if this user may answer it now, and rejects the request otherwise. */
function requireOpenPoll(event: SandboxEvent, login: Login | undefined, pollId: number): Poll {
  const poll = pollById(event, pollId);
  const group = valueOr404(pollGroupsOf(event).find(({ polls }) => polls.includes(poll)));
  if (group.login_required && !login) reject('Please log in to answer this question.');
  if (group.livepollgroup && !findByIdOr404(livePollGroupsOf(event), group.livepollgroup).can_answer)
    reject('This poll has closed.');
  if (allowedVotesOf(event, login, pollId) === 0) reject('You have no vote on this poll.');
  return poll;
}

function answerText({ choicepoll }: Poll, answer: PollAnswer): string {
  return Array.isArray(answer)
    ? answer.map((id) => findByIdOr404(choicepoll?.choices ?? [], id).text).join(', ')
    : String(answer);
}

export function registerPollAnswerEndpoints({ api }: Routers): void {
  api.get('/pollresponses/', (c) => c.json(responsesBy(c.var.event, c.var.login, c.req.query('anonymous_id'))));

  api.get('/polls/:id/response/', (c) => {
    const { event, login } = c.var;
    const { id } = pollById(event, c.req.param('id'));
    const objectId = Number(c.req.query('object_id')) || null;
    const ownResponses = responsesBy(event, login, c.req.query('anonymous_id'));
    return c.json(
      valueOr404(ownResponses.findLast(({ poll, object_id }) => poll === id && (!login || object_id === objectId))),
    );
  });

  api.get('/polls/:id/total-vote-count/', (c) => {
    const { event, login } = c.var;
    return c.json({ total_vote_count: allowedVotesOf(event, login, pollById(event, c.req.param('id')).id) });
  });

  api.get('/polls/:id/proxy-responses/', (c) =>
    c.json(proxyVotesOf(c.var.event, requirePerson(c).id, Number(c.req.param('id')))),
  );

  api.post('/pollresponses/submit/', async (c) => {
    const { event, login } = c.var;
    const body = await readBody(c, { poll: 'number', anonymous_id: 'string?', object_id: 'number?' });
    const { response } = await c.req.json<{ response: unknown }>();
    if (!login === !body.anonymous_id) reject('An answer comes from either a person or a device.');
    if (!isValidAnswer(requireOpenPoll(event, login, body.poll), response))
      reject('That is not an answer to this question.');

    const answer: StoredResponse = {
      poll: body.poll,
      person: login?.person.id ?? null,
      anonymous_id: body.anonymous_id ?? null,
      object_id: body.object_id ?? null,
      response_obj: { response },
    };
    const earlierResponse = responsesBy(event, login, body.anonymous_id).find(
      ({ poll, object_id }) => poll === answer.poll && object_id === answer.object_id,
    );
    if (earlierResponse) Object.assign(earlierResponse, answer);
    else pollResponsesOf(event).push(answer);
    event.publish(earlierResponse ? 'pollresponse.update' : 'pollresponse.create', answer);
    return c.json(answer, 201);
  });

  api.put('/pollresponses/submit-proxy/', async (c) => {
    const { event, login } = c.var;
    const person = requirePerson(c).id;
    const poll = requireOpenPoll(event, login, (await readBody(c, { poll: 'number' })).poll);
    const { responses } = await c.req.json<{ responses: unknown }>();
    if (!Array.isArray(responses) || responses.length !== allowedVotesOf(event, login, poll.id) - 1)
      reject('Send one entry for each proxy vote.');
    if (!responses.every((response) => response === null || isValidAnswer(poll, response)))
      reject('That is not an answer to this question.');
    if (proxyVotesOf(event, person, poll.id).length > 0) reject('Your proxy votes have already been cast.');
    proxyResponsesOf(event).push(...responses.map((response: unknown) => ({ poll: poll.id, person, response })));
    event.publish('pollresponse.create', { poll: poll.id, person });
    return c.json({});
  });

  api.get('/users/:id/email-survey-responses/', (c) => {
    const { event, login, platform } = c.var;
    const { user, email } = requirePerson(c);
    if (c.req.param('id') !== String(user)) throwHttpError(404, 'Not found.');
    const lines = responsesBy(event, login).map(({ poll: id, response_obj }) => {
      const poll = pollById(event, id);
      return `${poll.title} ${answerText(poll, response_obj.response)}`;
    });
    platform.sendMail({ to: email, subject: 'Your survey answers', body: lines.join('\n  ') });
    return c.body(null, 204);
  });
}
