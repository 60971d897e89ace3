export const NoteTypeEnum = { general: 'general', session: 'session', all: 'all' } as const;

export type NoteType = (typeof NoteTypeEnum)[keyof typeof NoteTypeEnum];

/** One of the user's own notes. */
export interface Note {
  id: number;
  title: string;
  /** May be `null` if the note has only a title. */
  body: string | null;
  /** URLs, in the order in which they were added. */
  images: string[];
  /** The `url_name` of the note's event. */
  app: string;
  /** The owner's account id, not their person id. */
  user: number;
  /** "session" for a note on a session. */
  content_type?: string | null;
  object_id?: number | null;
  /** The record that the note is attached to. Absent for a general note. */
  content_object?: { id: number; title?: string; start?: string; end?: string } | null;
  created: string;
}

/** The fields that the user can change. */
export interface NoteContent extends Pick<Note, 'title' | 'images'> {
  body: string;
}
