import { inject, Service } from '@angular/core';
import { ApiClient } from '@core/api/api-client.service';
import { apiPath } from '@core/api/api-path';
import type { Observable } from 'rxjs';
import type { Note } from './note.model';

@Service()
export class NotesApiService {
  private readonly api = inject(ApiClient);

  getNotes(appName: string): Observable<Note[]> {
    return this.api.get(appName, apiPath`/me/notes/`);
  }

  createNote(appName: string, body: Partial<Note>): Observable<Note> {
    return this.api.post(appName, apiPath`/me/notes/`, body);
  }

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
