import { inject, Injectable } from '@angular/core';
import { injectPersonalMap } from '@core/authentication/personal-map';
import { readLatest } from '@core/loading/read-latest';
import { ToastService } from '@core/notifications/toast.service';
import { ifStored, isAnswerLost } from '@core/writing/answered';
import { write } from '@core/writing/write';
import { NoteDraftsService } from '@features/notes/data/note-drafts.service';
import { NoteWritesService } from '@features/notes/data/note-writes.service';
import { NoteTypeEnum, type Note, type NoteContent } from '@features/notes/data/note.model';
import { NotesApiService } from '@features/notes/data/notes-api.service';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { Store, type Action } from '@ngrx/store';
import { EMPTY, filter, map, merge, mergeMap, of, switchMap, takeUntil, tap, timer, type Observable } from 'rxjs';
import { AgendaSessionActions } from '../../data/agenda-session.actions';
import { NewNotesService } from './new-notes.service';
import { contentOf } from './note-content';
import { AgendaSessionNotesTabApiActions as Api, AgendaSessionNotesTabActions as Tab } from './notes-tab.actions';
import { latestCopy, newNoteOf, sessionNotesTabFeature } from './notes-tab.reducer';

const AUTO_SAVE_DELAY_MS = 5000;

type Save = ReturnType<typeof Tab.saveNote>;

@Injectable()
export class AgendaSessionNotesTabEffects {
  private readonly actions$ = inject(Actions);
  private readonly api = inject(NotesApiService);
  private readonly drafts = inject(NoteDraftsService);
  private readonly newNotes = inject(NewNotesService);
  private readonly state = inject(Store).selectSignal(sessionNotesTabFeature.selectSessionNotesTabState);
  private readonly toastService = inject(ToastService);
  private readonly writes = inject(NoteWritesService);
  /** By session: what was sent of a new note without an answer. The next save must not store it a second time. */
  private readonly unanswered = injectPersonalMap<number, NoteContent>('unanswered notes');

  readonly fetchNotes$ = createEffect(() =>
    readLatest({
      on: [Tab.initialiseComponent],
      until: [AgendaSessionActions.leavePage],
      read: (_, appName) =>
        this.state().status === 'loaded'
          ? EMPTY
          : this.writes.letThrough(this.writes.upToDate(this.api.getNotes(appName))).pipe(
              map((notes) => {
                // A save that takes long may still be on its way, with others behind it.
                const saving = notes.map(({ id }) => id).filter((id) => this.writes.isWriting(id));
                return Api.fetchNotesSuccess({ notes, saving });
              }),
            ),
      failure: Api.fetchNotesFailure,
    }),
  );

  readonly keepNewNote$ = createEffect(
    () => {
      const typed$ = this.actions$.pipe(
        ofType(Tab.editNote, Tab.imageUploadSuccess, Tab.imageDelete),
        map(() => this.state().detailState?.sessionId),
      );
      const closed$ = this.actions$.pipe(
        ofType(Tab.closeForm),
        map(({ sessionId }) => sessionId),
      );
      const created$ = this.actions$.pipe(
        ofType(Api.createNoteSuccess),
        map(({ note }) => note.object_id),
      );
      // A form that closes for a look elsewhere keeps its text, but another browser tab may have saved that since.
      const settled$ = merge(closed$, created$).pipe(
        filter((sessionId) => !!sessionId && !newNoteOf(this.state(), sessionId)),
      );
      return merge(typed$, settled$).pipe(
        filter(Boolean),
        tap((sessionId) => this.newNotes.keep(sessionId, newNoteOf(this.state(), sessionId))),
      );
    },
    { dispatch: false },
  );

  readonly reopenNewNote$ = createEffect(() =>
    this.actions$.pipe(
      ofType(AgendaSessionActions.enterPage),
      filter(() => !this.state().detailState),
      map(({ sessionId }) => ({ sessionId, content: this.newNotes.find(sessionId) })),
      filter(({ content }) => !!content),
      map(Tab.createNote),
    ),
  );

  /** Within a visit, the copy in the store is the newer one. */
  readonly takeUpDraft$ = createEffect(() =>
    this.actions$.pipe(
      ofType(Tab.viewNote),
      filter(({ noteId }) => !this.state().unsaved.some(({ id }) => id === noteId)),
      map(({ noteId }) => this.drafts.find(noteId)),
      filter(Boolean),
      map(Tab.editNote),
    ),
  );

  readonly startAutoSave$ = createEffect(() => {
    const closed$ = this.actions$.pipe(ofType(Tab.closeForm));
    const paused$ = this.actions$.pipe(
      ofType(Tab.editNote),
      switchMap(() => timer(AUTO_SAVE_DELAY_MS).pipe(takeUntil(closed$))),
    );
    // A note can be created while the user is on another tab, where there is no form left to close.
    const created$ = this.actions$.pipe(ofType(Api.createNoteSuccess));
    return merge(paused$, closed$, created$).pipe(
      mergeMap(() => this.state().unsaved.map(({ id }) => Tab.autoSaveNote({ noteId: id }))),
    );
  });

  readonly autoSave$ = createEffect(() =>
    write({
      on: [Tab.autoSaveNote],
      key: ({ noteId }) => noteId,
      inTurn: true,
      queue: this.writes,
      send: ({ noteId }, appName) => {
        // The save before this one may have sent the same.
        const copy = this.state().unsaved.find(({ id }) => id === noteId);
        if (!copy) return EMPTY;
        return this.patch(copy, appName).pipe(
          tap(({ title }) =>
            this.toastService.success('AGENDA_SESSION_NOTES_TAB_AUTOSAVE_TOAST', {
              title: 'AGENDA_SESSION_NOTES_TAB_AUTOSAVE_TOAST_TITLE',
              translateParams: { title },
            }),
          ),
          map((note) => Api.autoSaveNoteSuccess({ note, sent: contentOf(copy) })),
        );
      },
      failure: Api.autoSaveNoteFailure,
      tell: 'NOTES_NOT_UPLOADED',
    }),
  );

  readonly save$ = createEffect(() =>
    write({
      on: [Tab.saveNote],
      key: ({ formId, noteId }) => noteId ?? `form ${formId}`,
      inTurn: 'if changed',
      queue: this.writes,
      send: (action, appName) => (action.noteId === null ? this.create(action, appName) : this.update(action, appName)),
      failure: ({ error }, { formId, noteId }) =>
        noteId === null ? Api.createNoteFailure({ error, formId }) : Api.saveNoteFailure({ error, formId }),
      tell: 'NOTES_NOT_UPLOADED',
    }),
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
      map(() => this.state().detailState?.noteId),
      mergeMap((id) => (id ? [Tab.deleteNote({ id }), Tab.navigateToList()] : [])),
    ),
  );

  readonly deleteNote$ = createEffect(() =>
    write({
      on: [Tab.deleteNote],
      key: ({ id }) => id,
      inTurn: 'if changed',
      queue: this.writes,
      send: ({ id }, appName) => this.api.deleteNote(appName, id).pipe(map(() => Api.deleteNoteSuccess({ id }))),
      failure: Api.deleteNoteFailure,
    }),
  );

  readonly emailNotes$ = createEffect(() =>
    write({
      on: [Tab.emailNotes],
      send: (_, appName) =>
        this.writes.letThrough(this.api.emailNotes(appName)).pipe(
          tap(() => this.toastService.success('NOTES_EMAIL_TOAST')),
          map(() => Api.emailNotesSuccess()),
        ),
      failure: Api.emailNotesFailure,
    }),
  );

  private create({ session, formId }: Save, appName: string): Observable<Action> {
    const { detailState: form, notes } = this.state();
    // A second save may get its turn when the form is gone and another is open.
    if (form?.formId !== formId) return EMPTY;
    const { content } = form;
    const attachment = { object_id: session.id, content_object: session, content_type: NoteTypeEnum.session };
    const create$ = this.api.createNote(appName, { ...content, app: appName, ...attachment }, notes).pipe(
      tap({ error: (error) => isAnswerLost(error) && this.unanswered.set(session.id, content) }),
      map((note) => ({ note, sent: content })),
    );
    return this.findUnanswered(session.id, notes, appName).pipe(
      switchMap((note) => (note ? of({ note, sent: contentOf(note) }) : create$)),
      tap(() => this.unanswered.delete(session.id)),
      map((saved) => Api.createNoteSuccess({ ...saved, formId })),
    );
  }

  private findUnanswered(sessionId: number, held: Note[], appName: string): Observable<Note | undefined> {
    const sent = this.unanswered.get(sessionId);
    return sent ? ifStored(this.api.findStored(appName, { ...sent, object_id: sessionId }, held)) : of(undefined);
  }

  private update({ noteId, formId }: Save, appName: string): Observable<Action> {
    const copy = latestCopy(this.state(), noteId);
    if (!copy) return EMPTY;
    return this.patch(copy, appName).pipe(map((note) => Api.saveNoteSuccess({ note, sent: contentOf(copy), formId })));
  }

  /** The page may have been left by the time that this fails. */
  private patch(copy: Note, appName: string): Observable<Note> {
    return this.api.updateNote(appName, copy).pipe(
      tap({
        next: () => this.drafts.onSaved(copy.id, copy),
        error: () => this.drafts.keep(copy.id, copy),
      }),
    );
  }
}
