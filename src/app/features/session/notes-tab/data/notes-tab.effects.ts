import { inject, Injectable } from '@angular/core';
import { readLive } from '@core/data/loading/read-live';
import { write } from '@core/data/writing/write';
import { ToastService } from '@core/overlays/notifications/toast.service';
import type { SessionRecord } from '@features/agenda/data/session.model';
import { injectNoteDrafts, newNoteDraftId } from '@features/notes/data/note-drafts';
import { NoteWriteQueue } from '@features/notes/data/note-write-queue.service';
import { NoteTypeEnum, type Note } from '@features/notes/data/note.model';
import { NotesSyncService } from '@features/notes/data/notes-sync.service';
import { deleteNote, emailNotes } from '@features/notes/data/shared-note-effects';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { Store } from '@ngrx/store';
import { EMPTY, filter, map, merge, mergeMap, tap, type Observable } from 'rxjs';
import { AgendaSessionActions } from '../../data/agenda-session.actions';
import { AgendaSessionNotesTabApiActions as Api, AgendaSessionNotesTabActions as Tab } from './notes-tab.actions';
import { sessionNotesTabFeature } from './notes-tab.reducer';

@Injectable()
export class AgendaSessionNotesTabEffects {
  private readonly actions$ = inject(Actions);
  private readonly drafts = injectNoteDrafts();
  private readonly state = inject(Store).selectSignal(sessionNotesTabFeature.selectSessionNotesTabState);
  private readonly notesSync = inject(NotesSyncService);
  private readonly toastService = inject(ToastService);
  private readonly writes = inject(NoteWriteQueue);

  readonly fetchNotes$ = createEffect(() =>
    readLive({
      on: [Tab.initialiseComponent],
      until: [AgendaSessionActions.leavePage],
      // Reloads the notes when the user opens or edits a note, because the list may be outdated.
      changes: () => merge(this.actions$.pipe(ofType(Tab.viewNote)), this.notesSync.noteFocused$),
      isUnannounced: true,
      read: ({ sessionId }) =>
        this.notesSync.read().pipe(
          map((notes) => {
            const created = this.notesSync.findCreatedNote(sessionId, notes);
            return Api.fetchNotesSuccess({
              notes,
              created: created && { draftId: newNoteDraftId(sessionId), noteId: created.id },
            });
          }),
        ),
      failure: Api.fetchNotesFailure,
    }),
  );

  readonly reopenNewNote$ = createEffect(() =>
    this.actions$.pipe(
      ofType(Tab.initialiseComponent),
      filter(({ sessionId }) => !this.state().detailState && !!this.drafts.get(newNoteDraftId(sessionId))),
      map(({ sessionId }) => Tab.createNote({ sessionId })),
    ),
  );

  readonly autoSave$ = createEffect(() =>
    write({
      on: [Tab.autoSaveNote],
      key: ({ noteId }) => noteId,
      enqueue: true,
      queue: this.writes,
      send: ({ noteId }) =>
        // There is no draft if the previous save has already sent all changes.
        this.drafts.get(noteId)
          ? this.notesSync.save(noteId, this.loadedNote(noteId)).pipe(
              tap(({ title }) =>
                this.toastService.success('AGENDA_SESSION_NOTES_TAB_AUTOSAVE_TOAST', {
                  title: 'AGENDA_SESSION_NOTES_TAB_AUTOSAVE_TOAST_TITLE',
                  translateParams: { title },
                }),
              ),
              map((note) => Api.autoSaveNoteSuccess({ note })),
            )
          : EMPTY,
      reportFailure: 'NOTES_NOT_UPLOADED',
    }),
  );

  readonly save$ = createEffect(() =>
    write({
      on: [Tab.saveNote],
      key: ({ draftId }) => draftId,
      enqueue: 'if changed',
      queue: this.writes,
      send: ({ session, formId, draftId }) =>
        (typeof draftId === 'number'
          ? this.notesSync.save(draftId, this.loadedNote(draftId))
          : this.createNote(session)
        ).pipe(map((note) => Api.saveNoteSuccess({ note, formId, draftId }))),
      reportFailure: 'NOTES_NOT_UPLOADED',
    }),
  );

  /** Saves the text that was typed while the note was being saved. The form itself may be closed already. */
  readonly saveRemainingChanges$ = createEffect(() =>
    this.actions$.pipe(
      ofType(Api.saveNoteSuccess),
      map(({ note }) => Tab.autoSaveNote({ noteId: note.id })),
    ),
  );

  readonly deleteSelectedNotes$ = createEffect(() =>
    this.actions$.pipe(
      ofType(Tab.deleteSelectedNotes),
      mergeMap(() => [...this.state().selectedNotes.map((id) => Tab.deleteNote({ id })), Tab.stopDeleteMode()]),
    ),
  );

  readonly deleteOpenNote$ = createEffect(() =>
    this.actions$.pipe(
      ofType(Tab.deleteSelectedNote),
      map(() => this.state().detailState?.draftId),
      mergeMap((id) => (typeof id === 'number' ? [Tab.deleteNote({ id }), Tab.navigateToList()] : [])),
    ),
  );

  readonly deleteNote$ = createEffect(() => deleteNote(Tab.deleteNote));

  readonly emailNotes$ = createEffect(() => emailNotes(Tab.emailNotes));

  private loadedNote(noteId: number): Note | undefined {
    return this.state().notes.find(({ id }) => id === noteId);
  }

  private createNote(session: SessionRecord): Observable<Note> {
    // There is no draft if an earlier save has already stored the new note.
    if (!this.drafts.get(newNoteDraftId(session.id))) return EMPTY;
    const attachment = { object_id: session.id, content_object: session, content_type: NoteTypeEnum.session };
    return this.notesSync.createNote(session.id, attachment, this.state().notes);
  }
}
