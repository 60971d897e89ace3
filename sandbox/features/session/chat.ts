import { CHAT_MESSAGE_LIMIT, type SessionChatLogin } from '@features/session/chat-tab/data/session-chat.model';
import type { Context } from 'hono';
import { cursorPage } from '../../http/paging';
import { findByIdOr404, valueOr404, readBody, throwHttpError, requirePerson } from '../../http/requests';
import type { EventEnv, Routers } from '../../http/routers';
import { inlinePerson } from '../../platform/people';
import { sessionsOf } from '../agenda/records';
import { sessionChatChannel, sessionChatOf, sessionChatSettingsOf, postSessionChatMessage } from './chat-records';

const SESSION_PATH = '/modules/:module/agenda/sessions/:id';

export function registerSessionChatEndpoints({ api }: Routers): void {
  api.post(`${SESSION_PATH}/chat-login/`, (c) => {
    const { event, sessionId, isModerator } = requireChatAccess(c);
    const token = event.platform.realtime.issueToken();
    return c.json({
      token,
      channel: sessionChatChannel(event, sessionId),
      is_moderator: isModerator,
    } satisfies SessionChatLogin);
  });

  api.get(`${SESSION_PATH}/chat-messages/cursor/`, (c) => {
    const { event, sessionId } = requireChatAccess(c);
    return c.json(cursorPage(c, sessionChatOf(event, sessionId), sessionChatSettingsOf(event).pageSize));
  });

  api.post(`${SESSION_PATH}/chat-messages/`, async (c) => {
    const { event, sessionId, person } = requireChatAccess(c);
    const fields = await readBody(c, { time: 'string', message: 'string', highlighted: 'boolean', uuid: 'string' });
    const { length } = fields.message.replace(/<\/?pv-tag[^>]*>/g, '').replace(/&(nbsp|lt);/g, ' ');
    if (length === 0 || length > CHAT_MESSAGE_LIMIT)
      throwHttpError(400, { message: ['Expected 1 to 500 characters.'] });
    const message = { ...fields, id: event.nextId(), author: inlinePerson(person) };
    postSessionChatMessage(event, sessionId, message);
    return c.json(message, 201);
  });

  api.delete(`${SESSION_PATH}/chat-messages/:uuid/`, (c) => {
    const { event, sessionId, person, isModerator } = requireChatAccess(c);
    const messages = sessionChatOf(event, sessionId);
    const message = valueOr404(messages.find(({ uuid }) => uuid === c.req.param('uuid')));
    if (!isModerator && message.author?.id !== person.id) throwHttpError(403, 'This is not your message.');
    messages.splice(messages.indexOf(message), 1);
    return c.body(null, 204);
  });
}

function requireChatAccess(c: Context<EventEnv>) {
  const { event } = c.var;
  const person = requirePerson(c);
  const session = findByIdOr404(sessionsOf(event), c.req.param('id'));
  if (!session.chat_enabled) throwHttpError(404, 'Not found.');
  return {
    event,
    person,
    sessionId: session.id,
    isModerator: sessionChatSettingsOf(event).moderatorIds.includes(person.id),
  };
}
