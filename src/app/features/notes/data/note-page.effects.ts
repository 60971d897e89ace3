import { inject, Injectable } from '@angular/core';
import { injectAppName } from '@core/app-core/current-app-name';
import { readLatest } from '@core/loading/read-latest';
import { NavigationHistoryService } from '@core/navigation-history/navigation-history.service';
import { ToastService } from '@core/notifications/toast.service';
import { NavigationActions } from '@core/routing/navigation.actions';
import { ROUTE_PATHS } from '@core/routing/route-paths';
import { write } from '@core/writing/write';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { Store } from '@ngrx/store';
import { concatMap, EMPTY, filter, map, switchMap, take, takeUntil, tap, type Observable } from 'rxjs';
import { NoteDraftsService } from './note-drafts.service';
import { NoteWritesService } from './note-writes.service';
import type { Note, NoteContent } from './note.model';
import { NotesApiService } from './notes-api.service';
import { NotesLoaderService } from './notes-loader.service';
import { NotePageActions, NotesApiActions, type WrittenNote } from './notes.actions';
import { notesSelectors } from './notes.selectors';

@Injectable()
export class NotePageEffects {
  private readonly actions$ = inject(Actions);
  private readonly api = inject(NotesApiService);
  private readonly appName = injectAppName();
  private readonly drafts = inject(NoteDraftsService);
  private readonly history = inject(NavigationHistoryService);
  private readonly loader = inject(NotesLoaderService);
  private readonly notes = inject(Store).selectSignal(notesSelectors.selectAllNotes);
  private readonly toastService = inject(ToastService);
  private readonly writes = inject(NoteWritesService);

  readonly load$ = createEffect(() =>
    readLatest({
      on: [NotePageActions.enterPage],
      until: [NotePageActions.leavePage],
      read: ({ noteId }) =>
        this.loader.load((notes) =>
          notes.some(({ id }) => id === noteId)
            ? NotesApiActions.loadNotePageDataSuccess({ notes })
            : NotesApiActions.noteNotFound(),
        ),
      failure: NotesApiActions.loadNotePageDataFailure,
    }),
  );

  readonly attachImage$ = createEffect(() =>
    write({
      on: [NotePageActions.imageUploadSuccess],
      key: ({ noteId }) => noteId,
      inTurn: true,
      queue: this.writes,
      send: ({ noteId, imageUrl }) =>
        this.change(noteId, ({ images }) => ({ images: [...images, imageUrl] })).pipe(
          tap(() => this.toastService.success('NOTES_UPLOADED')),
          map(NotesApiActions.updateNoteImagesSuccess),
        ),
      failure: ({ error }, { noteId }) => NotesApiActions.updateNoteImagesFailure({ error, noteId }),
    }),
  );

  readonly removeImage$ = createEffect(() =>
    write({
      on: [NotePageActions.deleteNoteImage],
      key: ({ noteId }) => noteId,
      inTurn: 'if changed',
      queue: this.writes,
      send: ({ noteId, imageUrl }) =>
        this.change(noteId, ({ images }) => ({ images: images.filter((url) => url !== imageUrl) })).pipe(
          map(NotesApiActions.deleteNoteImageSuccess),
        ),
      failure: NotesApiActions.deleteNoteImageFailure,
    }),
  );

  readonly submitNote$ = createEffect(() =>
    write({
      on: [NotePageActions.submitNote],
      key: ({ noteId }) => noteId,
      inTurn: 'if changed',
      queue: this.writes,
      send: ({ noteId, title, text }) =>
        this.change(noteId, () => ({ title, body: text })).pipe(
          tap(() => {
            this.drafts.onSaved(noteId, { title, body: text });
            this.toastService.success('NOTES_SAVED');
          }),
          map(NotesApiActions.submitNoteSuccess),
        ),
      failure: ({ error }, { noteId }) => NotesApiActions.submitNoteFailure({ error, noteId }),
      tell: 'NOTES_NOT_UPLOADED',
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

  private change(noteId: number, changeOf: (latest: Note) => Partial<NoteContent>): Observable<WrittenNote> {
    const latest = this.notes().find(({ id }) => id === noteId);
    if (!latest) return EMPTY;
    return this.api
      .updateNote(this.appName(), { ...latest, ...changeOf(latest) })
      .pipe(concatMap((note) => this.loader.reloadAfter(note)));
  }
}
