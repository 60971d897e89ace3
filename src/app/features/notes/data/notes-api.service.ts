import { inject, Service } from '@angular/core';
import { ApiClient } from '@core/api/http/api-client.service';
import { apiPath } from '@core/api/http/api-path';
import { sendOrFind } from '@core/data/writing/send-or-find';
import { isDeepEqual } from '@core/util/collections/is-deep-equal';
import { map, type Observable } from 'rxjs';
import type { Note } from './note.model';

type NewNote = Partial<Note> & Pick<Note, 'title'>;

const textOf = ({ title, body, object_id }: NewNote) => [title, body ?? '', object_id ?? null];

@Service()
export class NotesApiService {
  private readonly api = inject(ApiClient);

  getNotes(appName: string): Observable<Note[]> {
    return this.api.get(appName, apiPath`/me/notes/`);
  }

  /** Creates a note. Also succeeds if the server has stored the note, but its response was lost. */
  createNote(appName: string, body: NewNote, earlierNotes: readonly Note[]): Observable<Note> {
    return sendOrFind(this.api.post(appName, apiPath`/me/notes/`, body), this.findStored(appName, body, earlierNotes));
  }

  /** Finds the stored copy of the sent note, which has the same text and isn't among the earlier notes. */
  private findStored(appName: string, sent: NewNote, earlierNotes: readonly Note[]): Observable<Note | undefined> {
    const isMatch = (note: Note) =>
      isDeepEqual(textOf(note), textOf(sent)) && !earlierNotes.some(({ id }) => id === note.id);
    return this.getNotes(appName).pipe(map((notes) => notes.find(isMatch)));
  }

  /** `note` must have all fields, not only the changed ones. */
  updateNote(appName: string, note: Note): Observable<Note> {
    return this.api.patch(appName, apiPath`/me/notes/${note.id}/`, note);
  }

  deleteNote(appName: string, id: number): Observable<unknown> {
    return this.api.delete(appName, apiPath`/me/notes/${id}/`);
  }

  emailNotes(appName: string): Observable<unknown> {
    return this.api.getFile(appName, apiPath`/me/notes/export/`, { export_method: 'email' });
  }
}
