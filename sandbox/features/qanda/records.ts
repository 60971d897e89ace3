import type {
  QandaModuleSettings,
  QandaQuestion,
  QandaSession,
  QandaVote,
} from '@features/engagement/qanda/data/qanda.model';
import { CAST } from '../../platform/cast';
import { eventState, type SandboxEvent } from '../../platform/event';
import { MODULE_IDS } from '../../platform/module-ids';
import { personById } from '../../platform/people';
import { QUESTIONS } from './questions';

export const QANDA_IDS = { streets: 1, openData: 2, mayors: 3, organisers: 4 } as const;

const newQanda = (id: number, name: string, fields: Partial<QandaSession> = {}): QandaSession => ({
  id,
  name,
  display_order: 'date',
  voting_enabled: true,
  display_names: true,
  display_date: true,
  display_company_name: false,
  display_vote_count: true,
  questions_limit: null,
  login_required: false,
  is_moderated: false,
  display_on_mobile: true,
  ...fields,
});

export const qandasOf = eventState(() => [
  newQanda(QANDA_IDS.streets, 'Streets for people', { display_order: 'votes', display_company_name: true }),
  newQanda(QANDA_IDS.openData, 'Open data, closed doors', { display_names: false, is_moderated: true }),
  newQanda(QANDA_IDS.mayors, 'Ask the mayors', { display_order: 'votes', login_required: true, questions_limit: 1 }),
  newQanda(QANDA_IDS.organisers, 'Questions for the organisers'),
]);

export const qandaModuleOf = eventState((): QandaModuleSettings => ({
  id: MODULE_IDS.qanda,
  display: 'all',
  qandas: Object.values(QANDA_IDS),
  qanda_ordering: { order_by: 'custom', fields: [] },
}));

type QuestionFields = Partial<QandaQuestion> & Pick<QandaQuestion, 'qanda' | 'text'>;

export function newQuestion(event: SandboxEvent, fields: QuestionFields): QandaQuestion {
  const asker = fields.asked_by ? personById(event, fields.asked_by) : undefined;
  return {
    id: fields.id ?? event.nextId(),
    display_name: asker ? `${asker.first_name} ${asker.last_name}` : 'Anonymous',
    company: asker?.company ?? '',
    created: event.now(),
    num_votes: 0,
    asked_by: null,
    anonymous_id: null,
    is_visible: true,
    archived: false,
    answered: false,
    ...fields,
  };
}

export const questionsOf = eventState((event) =>
  QUESTIONS.map(([qanda, num_votes, text], index) => {
    const id = index + 1;
    const asked_by = 40 + index;
    const created = event.inMinutes(-2 - ((index * 7) % 13));
    return newQuestion(event, { id, qanda, text, num_votes, asked_by, created });
  }),
);

export const votesOf = eventState((): QandaVote[] => [{ question: 2, person: CAST.maya.id, anonymous_id: null }]);
