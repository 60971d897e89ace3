import type { Context } from 'hono';
import { findByIdOr404, readBody, throwHttpError, requirePerson } from '../../http/requests';
import type { EventEnv, Routers } from '../../http/routers';
import { peopleOf } from '../../platform/people';
import { chatsOf, sendChatMessage, toChatRecord } from './records';

function ownChats(c: Context<EventEnv>) {
  const { id } = requirePerson(c);
  return chatsOf(c.var.event).filter(({ peers }) => peers.includes(id));
}

const ownChat = (c: Context<EventEnv>) => findByIdOr404(ownChats(c), c.req.param('id'));

export function registerChatEndpoints({ api }: Routers): void {
  api.get('/chats/', (c) => c.json(ownChats(c).map((chat) => toChatRecord(c.var.event, chat))));
  api.get('/chats/:id/', (c) => c.json(toChatRecord(c.var.event, ownChat(c))));
  api.get('/chats/:id/messages/', (c) => c.json(ownChat(c).messages));

  api.post('/chats/', async (c) => {
    const { event } = c.var;
    const me = requirePerson(c);
    const { peers } = await readBody(c, { app: 'string', peers: 'number[]' });
    if (peers.length !== 2 || !peers.includes(me.id))
      throwHttpError(400, { peers: ['Name yourself and one other person.'] });
    const other = findByIdOr404(
      peopleOf(event),
      peers.find((id) => id !== me.id),
    );
    if (!other.chat_enabled) throwHttpError(400, { non_field_errors: ['This person does not accept messages.'] });

    const existingChat = ownChats(c).find((chat) => chat.peers.includes(other.id));
    const chat = existingChat ?? { id: event.nextId(), peers, messages: [] };
    if (!existingChat) chatsOf(event).push(chat);
    return c.json(toChatRecord(event, chat), existingChat ? 200 : 201);
  });

  api.post('/chats/:id/messages/', async (c) => {
    const chat = ownChat(c);
    const { text } = await readBody(c, { app: 'string', chat: 'number', text: 'string' });
    if (!text) throwHttpError(400, { text: ['This field may not be blank.'] });
    return c.json(sendChatMessage(c.var.event, chat, requirePerson(c), text), 201);
  });

  api.post('/chats/:id/mark-read/', (c) => {
    const { id } = requirePerson(c);
    for (const { read_by } of ownChat(c).messages) if (!read_by.includes(id)) read_by.push(id);
    return c.json({});
  });
}
