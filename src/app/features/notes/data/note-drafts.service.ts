import { Service } from '@angular/core';
import { injectPersonalMap } from '@core/authentication/personal-map';
import { isDeepEqual } from '@core/collections/is-deep-equal';
import type { Note } from './note.model';

type NoteText = Pick<Note, 'title' | 'body'>;

/** What was typed in a note and is not saved, whichever screen it was typed on. */
@Service()
export class NoteDraftsService {
  private readonly texts = injectPersonalMap<number, NoteText>('notes');

  find(noteId: number): NoteText | undefined {
    return this.texts.get(noteId);
  }

  keep(noteId: number, { title, body }: NoteText): void {
    this.texts.set(noteId, { title, body });
  }

  discard(noteId: number): void {
    this.texts.delete(noteId);
  }

  /** What was typed while the note was being saved stays. */
  onSaved(noteId: number, { title, body }: NoteText): void {
    if (isDeepEqual(this.find(noteId), { title, body })) this.discard(noteId);
  }
}
