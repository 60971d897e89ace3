import type { Note } from '@features/notes/data/note.model';
import { CAST } from '../../platform/cast';
import { eventState, type SandboxEvent } from '../../platform/event';
import { personById } from '../../platform/people';
import { pictures } from '../../platform/pictures';
import { sessionsOf } from '../agenda/records';

/** Returns the fields that link a note to its session, or no fields if the session doesn't exist. */
export function sessionNoteFields(event: SandboxEvent, sessionId: number | null | undefined): Partial<Note> {
  const session = sessionsOf(event).find(({ id }) => id === sessionId);
  if (!session) return {};
  const { id, title, start, end } = session;
  return { content_type: 'session', object_id: id, content_object: { id, title, start, end } };
}

export const notesOf = eventState((event): Note[] => {
  const owner = { app: event.name, user: personById(event, CAST.maya.id).user, images: [] };
  return [
    {
      ...owner,
      ...sessionNoteFields(event, 102),
      id: 1,
      title: 'Figures for the board',
      body: 'Two in three people will live in cities by 2050.\nMost of the buildings of that year are already standing.',
      created: event.at(-1, '09:50'),
    },
    {
      ...owner,
      id: 2,
      title: 'People to follow up with',
      body: 'Tom: dates for the cargo bike pilot.\nPriya: who wrote their flood model?',
      created: event.at(-1, '17:20'),
    },
    {
      ...owner,
      ...sessionNoteFields(event, 203),
      id: 3,
      title: 'Trial first, consult after',
      body: 'Close the street for one summer with planters and paint, then ask people what they think.\nCount shop takings before starting.',
      images: [pictures(event).scene(203), pictures(event).scene(7)],
      created: event.inMinutes(-8),
    },
  ];
});
