import { inject, Injectable } from '@angular/core';
import { AuthenticationSelectors } from '@core/authentication/authentication.selectors';
import { readLive } from '@core/data/loading/read-live';
import { write } from '@core/data/writing/write';
import { NavigationHistoryService } from '@core/navigation/history/navigation-history.service';
import { ToastService } from '@core/overlays/notifications/toast.service';
import { NavigationActions } from '@core/routing/navigation.actions';
import { ROUTE_PATHS } from '@core/routing/route-paths';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { Store, type Action } from '@ngrx/store';
import { filter, map, of, switchMap, take, takeUntil, tap, type Observable } from 'rxjs';
import { injectNoteDrafts } from './note-drafts';
import { NoteWriteQueue } from './note-write-queue.service';
import type { Note } from './note.model';
import { NotesSyncService } from './notes-sync.service';
import { NotePageActions, NotesApiActions } from './notes.actions';
import { notesSelectors } from './notes.selectors';

@Injectable()
export class NotePageEffects {
  private readonly actions$ = inject(Actions);
  private readonly drafts = injectNoteDrafts();
  private readonly history = inject(NavigationHistoryService);
  private readonly notes = inject(Store).selectSignal(notesSelectors.selectAllNotes);
  private readonly person = inject(Store).selectSignal(AuthenticationSelectors.selectAuthenticatedPerson);
  private readonly notesSync = inject(NotesSyncService);
  private readonly toastService = inject(ToastService);
  private readonly writes = inject(NoteWriteQueue);

  readonly load$ = createEffect(() =>
    readLive({
      on: [NotePageActions.enterPage],
      until: [NotePageActions.leavePage],
      changes: () => this.notesSync.noteFocused$,
      isUnannounced: true,
      read: ({ noteId }) => this.read(noteId),
      // If the note was deleted on another device, an unsaved draft stays visible, so that the user can copy it.
      reload: ({ noteId }) =>
        this.read(noteId).pipe(
          filter(({ type }) => type !== NotesApiActions.noteNotFound.type || !this.drafts.get(noteId)),
        ),
      failure: NotesApiActions.loadNotePageDataFailure,
    }),
  );

  readonly attachImage$ = createEffect(() =>
    write({
      on: [NotePageActions.imageUploadSuccess],
      key: ({ noteId }) => noteId,
      enqueue: true,
      queue: this.writes,
      send: ({ noteId, imageUrl }) =>
        this.notesSync
          .updateStored(noteId, ({ images }) => ({ images: [...images, imageUrl] }), this.loadedNote(noteId))
          .pipe(
            tap(() => this.toastService.success('NOTES_UPLOADED')),
            map((note) => NotesApiActions.updateNoteImagesSuccess({ note })),
          ),
      failure: ({ error }, { noteId }) => NotesApiActions.updateNoteImagesFailure({ error, noteId }),
    }),
  );

  readonly removeImage$ = createEffect(() =>
    write({
      on: [NotePageActions.deleteNoteImage],
      key: ({ noteId }) => noteId,
      enqueue: 'if changed',
      queue: this.writes,
      send: ({ noteId, imageUrl }) =>
        this.notesSync
          .updateStored(
            noteId,
            ({ images }) => ({ images: images.filter((url) => url !== imageUrl) }),
            this.loadedNote(noteId),
          )
          .pipe(map((note) => NotesApiActions.deleteNoteImageSuccess({ note }))),
      failure: NotesApiActions.deleteNoteImageFailure,
    }),
  );

  readonly submitNote$ = createEffect(() =>
    write({
      on: [NotePageActions.submitNote],
      key: ({ noteId }) => noteId,
      enqueue: true,
      queue: this.writes,
      send: ({ noteId }) =>
        this.notesSync.save(noteId, this.loadedNote(noteId)).pipe(
          tap(() => this.toastService.success('NOTES_SAVED')),
          map((note) => NotesApiActions.submitNoteSuccess({ note })),
        ),
      failure: ({ error }, { noteId }) => NotesApiActions.submitNoteFailure({ error, noteId }),
      reportFailure: 'NOTES_NOT_UPLOADED',
    }),
  );

  readonly goBackAfterSaving$ = createEffect(
    () =>
      this.actions$.pipe(
        ofType(NotePageActions.submitNote),
        switchMap(({ noteId }) =>
          this.actions$.pipe(
            ofType(NotesApiActions.submitNoteSuccess),
            filter(({ note }) => note.id === noteId),
            take(1),
            takeUntil(this.actions$.pipe(ofType(NotePageActions.enterPage, NotePageActions.leavePage))),
          ),
        ),
        tap(() => this.history.back()),
      ),
    { dispatch: false },
  );

  readonly openSession$ = createEffect(() =>
    this.actions$.pipe(
      ofType(NotePageActions.selectSession),
      map(({ sessionId }) => NavigationActions.goToAppPage({ urlSegments: [ROUTE_PATHS.session, sessionId] })),
    ),
  );

  private loadedNote(noteId: number): Note | undefined {
    return this.notes().find(({ id }) => id === noteId);
  }

  private read(noteId: number): Observable<Action> {
    if (!this.person()) return of(NavigationActions.goToAppPage({ urlSegments: [ROUTE_PATHS.login] }));
    return this.notesSync
      .read()
      .pipe(
        map((notes) =>
          notes.some(({ id }) => id === noteId)
            ? NotesApiActions.loadNotePageDataSuccess({ notes })
            : NotesApiActions.noteNotFound(),
        ),
      );
  }
}
