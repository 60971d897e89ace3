import type { Note } from '@features/notes/data/note.model';
import { findByIdOr404, readBody, throwHttpError, requirePerson } from '../../http/requests';
import type { Routers } from '../../http/routers';
import type { SandboxEvent } from '../../platform/event';
import type { Login } from '../../platform/logins';
import { sessionNoteFields, notesOf } from './records';

const CONTENT_FIELDS = { title: 'string?', body: 'string?', images: 'string[]?' } as const;

function ownNotes(c: { var: { event: SandboxEvent; login: Login | undefined } }): Note[] {
  const { user } = requirePerson(c);
  return notesOf(c.var.event).filter((note) => note.user === user);
}

function validate({ title, body, images }: { title?: string | null; body?: string | null; images?: string[] | null }) {
  if (!title) throwHttpError(400, { title: ['This field may not be blank.'] });
  return { title, body: body ?? '', images: images ?? [] };
}

export function registerNoteEndpoints({ api }: Routers): void {
  api.get('/me/notes/', (c) => c.json(ownNotes(c)));

  api.get('/me/notes/export/', (c) => {
    const { platform, blueprint } = c.var.event;
    const body = ownNotes(c).map((note) => [note.title, note.body, ...note.images].join('\n'));
    platform.sendMail({
      to: requirePerson(c).email,
      subject: `Your notes from ${blueprint.title}`,
      body: body.join('\n\n'),
    });
    return c.body(null, 204);
  });

  api.post('/me/notes/', async (c) => {
    const { event } = c.var;
    const { user } = requirePerson(c);
    const { object_id, ...content } = await readBody(c, { ...CONTENT_FIELDS, object_id: 'number?' });
    const fixed = { id: event.nextId(), app: event.name, user, created: event.now() };
    const note: Note = { ...fixed, ...validate(content), ...sessionNoteFields(event, object_id) };
    notesOf(event).push(note);
    return c.json(note, 201);
  });

  api.patch('/me/notes/:id/', async (c) => {
    const note = findByIdOr404(ownNotes(c), c.req.param('id'));
    return c.json(Object.assign(note, validate({ ...note, ...(await readBody(c, CONTENT_FIELDS)) })));
  });

  api.delete('/me/notes/:id/', (c) => {
    const notes = notesOf(c.var.event);
    notes.splice(notes.indexOf(findByIdOr404(ownNotes(c), c.req.param('id'))), 1);
    return c.body(null, 204);
  });
}
