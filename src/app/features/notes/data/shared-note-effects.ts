import { inject } from '@angular/core';
import { withMinimumDuration } from '@core/data/writing/with-minimum-duration';
import { write } from '@core/data/writing/write';
import { ToastService } from '@core/overlays/notifications/toast.service';
import type { Action, ActionCreator } from '@ngrx/store';
import { map, tap, type Observable } from 'rxjs';
import { injectNoteDrafts } from './note-drafts';
import { NoteWriteQueue } from './note-write-queue.service';
import { NotesApiService } from './notes-api.service';
import { NotesApiActions } from './notes.actions';

/** Returns the observable for an effect that deletes a note when the action `on` is dispatched. */
export function deleteNote(on: ActionCreator<string, (props: { id: number }) => { id: number } & Action>) {
  const api = inject(NotesApiService);
  const drafts = injectNoteDrafts();
  return write({
    on: [on],
    key: ({ id }) => id,
    enqueue: 'if changed',
    queue: inject(NoteWriteQueue),
    send: ({ id }, appName) =>
      api.deleteNote(appName, id).pipe(
        tap(() => drafts.delete(id)),
        map(() => NotesApiActions.deleteNoteSuccess({ id })),
      ),
    failure: NotesApiActions.deleteNoteFailure,
  });
}

/** Returns the observable for an effect that e-mails the user all of their notes when the action `on` is dispatched. */
export function emailNotes(on: ActionCreator): Observable<Action> {
  const api = inject(NotesApiService);
  const toasts = inject(ToastService);
  const writes = inject(NoteWriteQueue);
  return write({
    on: [on],
    send: (_, appName) =>
      writes.afterPendingWrites(withMinimumDuration(api.emailNotes(appName))).pipe(
        tap(() => toasts.success('NOTES_EMAIL_TOAST')),
        map(() => NotesApiActions.emailNotesSuccess()),
      ),
    failure: NotesApiActions.emailNotesFailure,
  });
}
