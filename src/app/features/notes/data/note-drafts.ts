import { injectDrafts } from '@core/data/drafts/drafts';
import { joinInLine, joinParagraphs, type JoinTexts } from '@core/data/drafts/merge-changes';
import { isDeepEqual } from '@core/util/collections/is-deep-equal';
import type { Note, NoteContent } from './note.model';

/** Identifies a stored note by its id, and a new note by its session. */
export type NoteDraftId = number | `new in ${number}`;

export const newNoteDraftId = (sessionId: number): NoteDraftId => `new in ${sessionId}`;

export const EMPTY_NOTE: NoteContent = { title: '', body: '', images: [] };

export const joinNoteTexts: JoinTexts = (theirs, mine, field) =>
  (field === 'title' ? joinInLine : joinParagraphs)(theirs, mine, field);

/** The unsaved changes to notes, shared by all pages. */
export const injectNoteDrafts = () => injectDrafts<NoteContent, NoteDraftId>('notes', joinNoteTexts);

type StoredContent = Pick<Note, keyof NoteContent>;

export function noteContentOf({ title, body, images }: StoredContent): NoteContent {
  return { title, body: body || '', images };
}

/** Ignores spaces around the title and the body, because the server removes them. */
export function isSameContent(a: StoredContent, b: StoredContent): boolean {
  const stored = ({ title, body, images }: StoredContent) => [title.trim(), (body || '').trim(), images];
  return isDeepEqual(stored(a), stored(b));
}
