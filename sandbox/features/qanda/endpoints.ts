import type { QandaQuestion } from '@features/engagement/qanda/data/qanda.model';
import { cursorPage } from '../../http/paging';
import { findByIdOr404, readBody, throwHttpError } from '../../http/requests';
import type { Routers } from '../../http/routers';
import type { Login } from '../../platform/logins';
import { newQuestion, qandaModuleOf, qandasOf, questionsOf, votesOf } from './records';

const PAGE_SIZE = 20;

const oldestFirst = (a: QandaQuestion, b: QandaQuestion) =>
  Date.parse(a.created) - Date.parse(b.created) || a.id - b.id;
const newestFirst = (a: QandaQuestion, b: QandaQuestion) => oldestFirst(b, a);
const mostVotesFirst = (a: QandaQuestion, b: QandaQuestion) => b.num_votes - a.num_votes || oldestFirst(a, b);

/** Returns the author of a question or vote: the logged-in person, or an anonymous device. */
function participantOf(login: Login | undefined, person?: number | null, token?: string | null) {
  if (person && person !== login?.person.id) throwHttpError(403, 'You can only take part as yourself.');
  if (!person === !token) throwHttpError(400, 'Give either a person or an anonymous id.');
  return { person: person ?? null, anonymous_id: token ?? null };
}

export function registerQandaEndpoints({ api }: Routers): void {
  api.get('/modules/:id/qanda/', (c) => c.json(findByIdOr404([qandaModuleOf(c.var.event)], c.req.param('id'))));

  api.get('/qanda/', (c) => c.json(qandasOf(c.var.event)));

  api.get('/qanda/:id/', (c) => c.json(findByIdOr404(qandasOf(c.var.event), c.req.param('id'))));

  api.get('/qanda-votes/', (c) => {
    const personId = c.var.login?.person.id;
    const token = c.req.query('anonymous_id');
    return c.json(votesOf(c.var.event).filter((vote) => vote.person === personId || vote.anonymous_id === token));
  });

  api.get('/qanda/:id/questions/cursor/', (c) => {
    const { id, display_order } = findByIdOr404(qandasOf(c.var.event), c.req.param('id'));
    const questions = questionsOf(c.var.event).filter(({ qanda }) => qanda === id);
    const ordering = c.req.query('ordering') ?? (display_order === 'votes' ? '-num_votes,created' : '-created');
    const order = ordering === '-num_votes,created' ? mostVotesFirst : newestFirst;
    return c.json(cursorPage(c, questions.sort(order), PAGE_SIZE));
  });

  api.post('/qanda/:id/questions/', async (c) => {
    const { event, login } = c.var;
    const qanda = findByIdOr404(qandasOf(event), c.req.param('id'));
    const { text, ...body } = await readBody(c, { text: 'string', asked_by: 'number?', anonymous_id: 'string?' });
    const { person: asked_by, anonymous_id } = participantOf(login, body.asked_by, body.anonymous_id);
    const earlierQuestions = questionsOf(event).filter(
      (other) => other.qanda === qanda.id && other.asked_by === asked_by && other.anonymous_id === anonymous_id,
    );
    if (qanda.login_required && !login) throwHttpError(400, 'Log in to ask a question here.');
    if (!text.trim() || text.length > 512) throwHttpError(400, 'A question takes between 1 and 512 characters.');
    if (qanda.questions_limit && earlierQuestions.length >= qanda.questions_limit)
      throwHttpError(400, 'You have no questions left.');

    const fields = { qanda: qanda.id, text, asked_by, anonymous_id, is_visible: !qanda.is_moderated };
    const question = newQuestion(event, fields);
    questionsOf(event).push(question);
    event.publish('qandaquestion.create', question);
    return c.json(question, 201);
  });

  api.post('/qanda/:id/questions/:questionId/vote/', async (c) => {
    const { event, login } = c.var;
    const qanda = findByIdOr404(qandasOf(event), c.req.param('id'));
    const question = findByIdOr404(questionsOf(event), c.req.param('questionId'));
    const body = await readBody(c, { person: 'number?', anonymous_id: 'string?' });
    const vote = { question: question.id, ...participantOf(login, body.person, body.anonymous_id) };
    const hasVoted = votesOf(event).some(
      (other) =>
        other.question === vote.question && other.person === vote.person && other.anonymous_id === vote.anonymous_id,
    );
    if (!qanda.voting_enabled) throwHttpError(400, 'Voting is closed.');
    if (hasVoted) throwHttpError(400, 'You have already voted for this question.');

    votesOf(event).push(vote);
    question.num_votes++;
    event.publish('qandaquestion.update', question);
    return c.json(vote, 201);
  });
}
