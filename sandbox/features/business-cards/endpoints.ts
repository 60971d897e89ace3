import type { Context } from 'hono';
import { filterBySearchTerm, tablePage } from '../../http/paging';
import { findByIdOr404, readBody, throwHttpError, requirePerson } from '../../http/requests';
import type { EventEnv, Routers } from '../../http/routers';
import type { SandboxEvent } from '../../platform/event';
import { peopleOf } from '../../platform/people';
import { findBadgeOwnerOr404 } from './badges';
import {
  businessCardOf,
  businessCardSettingsOf,
  cardDesignOf,
  cardExchangesOf,
  otherPersonIn,
  DEFAULT_CARD_DESIGN,
  toCardExchangeRecord,
  type CardExchange,
} from './records';
import { vcardFile } from './vcard';

const CONTACT_STATES = ['accepted', 'returned'];
const REQUESTS_PATH = '/me/business-cards/requests';

/**
 * Returns the user's sent and received card exchanges whose state is among `states`. Leaves out sent cards that the
 * receiver hasn't accepted yet.
 */
function ownExchanges(c: Context<EventEnv>, states: string[]): CardExchange[] {
  const { id } = requirePerson(c);
  return cardExchangesOf(c.var.event).filter(
    ({ sender, receiver, state }) =>
      states.includes(state) && (receiver === id || (sender === id && state !== 'submitted')),
  );
}

const ownExchange = (c: Context<EventEnv>, states: string[]) =>
  findByIdOr404(ownExchanges(c, states), c.req.param('id'));
const toOwnRecord = (c: Context<EventEnv>, exchange: CardExchange) =>
  toCardExchangeRecord(c.var.event, exchange, requirePerson(c));

function findExchange(event: SandboxEvent, ...people: { id: number }[]): CardExchange | undefined {
  return cardExchangesOf(event).find(({ sender, receiver }) =>
    people.every(({ id }) => id === sender || id === receiver),
  );
}

function remove(event: SandboxEvent, exchange: CardExchange): void {
  cardExchangesOf(event).splice(cardExchangesOf(event).indexOf(exchange), 1);
}

function moveToTop(event: SandboxEvent, exchange: CardExchange): CardExchange {
  if (cardExchangesOf(event).includes(exchange)) remove(event, exchange);
  cardExchangesOf(event).unshift(exchange);
  return exchange;
}

function createExchange(
  event: SandboxEvent,
  sender: { id: number },
  receiver: { id: number },
  message = '',
): CardExchange {
  return moveToTop(event, {
    id: event.nextId(),
    sender: sender.id,
    receiver: receiver.id,
    message,
    state: 'submitted',
    notes: {},
  });
}

function sendCardMessage(event: SandboxEvent, event_type: string, exchange: CardExchange, id: number): void {
  event.publishTo({ id }, event_type, { event_type, request: toCardExchangeRecord(event, exchange, { id }) });
}

export function registerBusinessCardEndpoints({ api }: Routers): void {
  api.get('/business-cards/', (c) => c.json(DEFAULT_CARD_DESIGN));
  api.get('/business-cards/settings/', (c) => c.json(businessCardSettingsOf(c.var.event)));
  api.get('/me/my-card/', (c) => c.json(businessCardOf(c.var.event, requirePerson(c)).design));
  api.get('/peoples/:id/business-card-public/', (c) => {
    requirePerson(c);
    const { design, profile, social } = businessCardOf(
      c.var.event,
      findByIdOr404(peopleOf(c.var.event), c.req.param('id')),
    );
    // Leave out the phone number and the e-mail address, which people get only by exchanging cards.
    return c.json({ design, social, profile: { ...profile, phone: '', email: '' } });
  });

  api.patch('/me/my-card/', async (c) => {
    const design = cardDesignOf(c.var.event, requirePerson(c));
    const changes = await readBody(c, {
      background: 'string?',
      custom_background: 'string?',
      custom_card_color: 'string?',
      custom_text_color: 'string?',
      company_logo: 'string?',
      profile_fields: 'string[]',
      social_fields: 'string[]',
    });
    return c.json(Object.assign(design, changes));
  });

  api.post('/peoples/:id/exchange-cards/', async (c) => {
    const { event } = c.var;
    const sender = requirePerson(c);
    const receiver = findByIdOr404(peopleOf(event), c.req.param('id'));
    const { message } = await readBody(c, { message: 'string', is_company: 'boolean?' });
    if (sender === receiver || !receiver.business_cards_enabled)
      throwHttpError(400, { non_field_errors: ['This person is not taking business cards.'] });
    if (findExchange(event, sender, receiver))
      throwHttpError(400, { non_field_errors: ['One of you has already sent the other a card.'] });
    sendCardMessage(event, 'business_card_request_sent', createExchange(event, sender, receiver, message), receiver.id);
    return c.json({}, 201);
  });

  api.get('/business-cards/scan/', (c) => {
    const { event } = c.var;
    const scanner = requirePerson(c);
    const owner = findBadgeOwnerOr404(c, 'code');
    const exchange = findExchange(event, scanner, owner) ?? createExchange(event, owner, scanner);
    exchange.state = 'accepted';
    return c.json(toOwnRecord(c, exchange));
  });

  api.get(`${REQUESTS_PATH}/`, (c) => {
    const { state, state_in, search: term, ordering } = c.req.query();
    const owner = (exchange: CardExchange) => otherPersonIn(c.var.event, exchange, requirePerson(c));
    const rows = filterBySearchTerm(ownExchanges(c, (state ?? state_in ?? '').split(',')), term, (exchange) => {
      const { first_name, last_name, company } = owner(exchange);
      return [first_name, last_name, company];
    });
    if (ordering === 'submitted_by__first_name')
      rows.sort((a, b) => owner(a).first_name.localeCompare(owner(b).first_name));
    const page = tablePage(c, rows);
    return c.json({ ...page, results: page.results.map((exchange) => toOwnRecord(c, exchange)) });
  });

  api.post(`${REQUESTS_PATH}/:id/accept/`, (c) => {
    const exchange = moveToTop(c.var.event, ownExchange(c, ['submitted', ...CONTACT_STATES]));
    if (exchange.state === 'submitted') {
      exchange.state = 'accepted';
      sendCardMessage(c.var.event, 'business_card_request_accepted', exchange, exchange.sender);
    }
    return c.json(toOwnRecord(c, exchange));
  });

  api.post(`${REQUESTS_PATH}/:id/decline/`, (c) => {
    remove(c.var.event, ownExchange(c, ['submitted']));
    return c.body(null, 204);
  });

  api.patch(`${REQUESTS_PATH}/:id/`, async (c) => {
    const exchange = ownExchange(c, CONTACT_STATES);
    exchange.notes[requirePerson(c).id] = (await readBody(c, { notes: 'string' })).notes;
    return c.json(toOwnRecord(c, exchange));
  });

  api.delete(`${REQUESTS_PATH}/:id/`, (c) => {
    remove(c.var.event, ownExchange(c, CONTACT_STATES));
    return c.body(null, 204);
  });

  api.get('/me/business-cards/download/', (c) =>
    vcardFile(ownExchanges(c, CONTACT_STATES).map((exchange) => toOwnRecord(c, exchange))),
  );
  api.get('/me/business-cards/download/:id/', (c) => vcardFile([toOwnRecord(c, ownExchange(c, CONTACT_STATES))]));
}
