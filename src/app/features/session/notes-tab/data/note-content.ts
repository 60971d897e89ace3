import { isDeepEqual } from '@core/collections/is-deep-equal';
import type { NoteContent } from '@features/notes/data/note.model';

export function contentOf({ title, body, images }: NoteContent): NoteContent {
  return { title, body: body || '', images };
}

export function isSameContent(a: NoteContent, b: NoteContent): boolean {
  return isDeepEqual(contentOf(a), contentOf(b));
}
