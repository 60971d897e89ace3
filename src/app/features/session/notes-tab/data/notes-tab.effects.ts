import { inject, Injectable } from '@angular/core';
import { injectAppName } from '@core/app-core/current-app-name';
import { LOGIN_ENDED } from '@core/authentication/login-ended';
import { readLatest } from '@core/loading/read-latest';
import { ToastService } from '@core/notifications/toast.service';
import { exhaustMapBy } from '@core/streams/exhaust-map-by';
import type { SessionRecord } from '@features/agenda/data/session.model';
import { NoteQueueService } from '@features/notes/data/note-queue.service';
import { injectWriteEnding } from '@features/notes/data/note-write';
import { NoteTypeEnum, type Note, type NoteContent } from '@features/notes/data/note.model';
import { NotesApiService } from '@features/notes/data/notes-api.service';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { Store, type Action } from '@ngrx/store';
import { EMPTY, exhaustMap, map, merge, mergeMap, of, switchMap, takeUntil, tap, timer, type Observable } from 'rxjs';
import { AgendaSessionActions } from '../../data/agenda-session.actions';
import { contentOf, isSameContent } from './note-content';
import { AgendaSessionNotesTabApiActions as Api, AgendaSessionNotesTabActions as Tab } from './notes-tab.actions';
import { sessionNotesTabFeature, type DetailState } from './notes-tab.reducer';

const AUTO_SAVE_DELAY_MS = 5000;

@Injectable()
export class AgendaSessionNotesTabEffects {
  private readonly actions$ = inject(Actions);
  private readonly api = inject(NotesApiService);
  private readonly appName = injectAppName();
  private readonly endWrite = injectWriteEnding();
  private readonly queue = inject(NoteQueueService);
  private readonly state = inject(Store).selectSignal(sessionNotesTabFeature.selectSessionNotesTabState);
  private readonly toastService = inject(ToastService);

  readonly fetchNotes$ = createEffect(() =>
    readLatest({
      on: [Tab.initialiseComponent],
      until: [AgendaSessionActions.leavePage, ...LOGIN_ENDED],
      read: (_, appName) =>
        this.state().status === 'loaded'
          ? EMPTY
          : this.queue.afterWrites(this.api.getNotes(appName)).pipe(map((notes) => Api.fetchNotesSuccess({ notes }))),
      failure: Api.fetchNotesFailure,
    }),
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
    this.actions$.pipe(
      ofType(Tab.autoSaveNote),
      mergeMap(({ noteId }) => this.state().unsaved.filter(({ id }) => id === noteId)),
      mergeMap((copy) => this.autoSave(copy)),
    ),
  );

  readonly save$ = createEffect(() =>
    this.actions$.pipe(
      ofType(Tab.saveNote),
      mergeMap(({ session }) => {
        const form = this.state().detailState;
        return form ? of({ form, session }) : EMPTY;
      }),
      exhaustMapBy(
        ({ form }) => form.formId,
        ({ form, session }) => {
          const held = this.heldNote(form.noteId);
          return held ? this.save(form, held) : this.create(form, session);
        },
      ),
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
      map(() => this.state().detailState?.noteId),
      mergeMap((id) => (id ? [Tab.deleteNote({ id }), Tab.navigateToList()] : [])),
    ),
  );

  readonly deleteNote$ = createEffect(() =>
    this.actions$.pipe(
      ofType(Tab.deleteNote),
      mergeMap(({ id }) => this.state().notes.filter((note) => note.id === id)),
      exhaustMapBy(
        ({ id }) => id,
        (held) =>
          this.queue
            .inTurn(held, (note) => this.api.deleteNote(this.appName(), note.id).pipe(map(() => ({ note }))))
            .pipe(
              map(() => Api.deleteNoteSuccess({ id: held.id })),
              this.endWrite(Api.deleteNoteFailure),
            ),
      ),
    ),
  );

  readonly emailNotes$ = createEffect(() =>
    this.actions$.pipe(
      ofType(Tab.emailNotes),
      exhaustMap(() =>
        this.api.emailNotes(this.appName()).pipe(
          tap(() => this.toastService.success('NOTES_EMAIL_TOAST')),
          map(() => Api.emailNotesSuccess()),
          this.endWrite(Api.emailNotesFailure),
        ),
      ),
    ),
  );

  private heldNote(noteId: number | null): Note | undefined {
    return this.state().notes.find(({ id }) => id === noteId);
  }

  private create({ formId, content }: DetailState, session: SessionRecord): Observable<Action> {
    const attachment = { object_id: session.id, content_object: session, content_type: NoteTypeEnum.session };
    return this.api.createNote(this.appName(), { ...content, app: this.appName(), ...attachment }).pipe(
      map((note) => Api.createNoteSuccess({ note, sent: content, formId })),
      this.endWrite(({ error }) => Api.createNoteFailure({ error, formId }), 'NOTES_NOT_UPLOADED'),
    );
  }

  private save({ formId, content }: DetailState, held: Note): Observable<Action> {
    return this.queue
      .inTurn(held, (latest) => this.update(latest, content))
      .pipe(
        map(({ note }) => Api.saveNoteSuccess({ note, sent: content, formId })),
        this.endWrite(({ error }) => Api.saveNoteFailure({ error, formId }), 'NOTES_NOT_UPLOADED'),
      );
  }

  private autoSave(copy: Note): Observable<Action> {
    const sent = contentOf(copy);
    const held = this.heldNote(copy.id);
    const announce = ({ note: { title } }: { note: Note }) =>
      this.toastService.success('AGENDA_SESSION_NOTES_TAB_AUTOSAVE_TOAST', {
        title: 'AGENDA_SESSION_NOTES_TAB_AUTOSAVE_TOAST_TITLE',
        translateParams: { title },
      });

    return this.queue
      .inTurn(held ?? copy, (latest) => {
        // The save before this one may have sent the same. Once the page is left, the copy is all that is known.
        const isOnServer = latest !== copy && isSameContent(latest, sent);
        return isOnServer ? of({ note: latest }) : this.update(latest, sent).pipe(tap(announce));
      })
      .pipe(
        map(({ note }) => Api.autoSaveNoteSuccess({ note, sent })),
        this.endWrite(Api.autoSaveNoteFailure, 'NOTES_NOT_UPLOADED'),
      );
  }

  private update(latest: Note, content: NoteContent): Observable<{ note: Note }> {
    return this.api.updateNote(this.appName(), { ...latest, ...content }).pipe(map((note) => ({ note })));
  }
}
