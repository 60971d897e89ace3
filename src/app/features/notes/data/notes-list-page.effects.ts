import { inject, Injectable } from '@angular/core';
import { injectText } from '@core/app/i18n/text';
import { AuthenticationSelectors } from '@core/authentication/authentication.selectors';
import { readLive } from '@core/data/loading/read-live';
import { write } from '@core/data/writing/write';
import { NavigationActions } from '@core/routing/navigation.actions';
import { ROUTE_PATHS } from '@core/routing/route-paths';
import { AnalyticsService } from '@core/tracking/analytics/analytics.service';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { Store } from '@ngrx/store';
import { EMPTY, filter, map, mergeMap, of, switchMap, take, takeUntil, tap } from 'rxjs';
import { NoteWriteQueue } from './note-write-queue.service';
import { NotesApiService } from './notes-api.service';
import { NotesSyncService } from './notes-sync.service';
import { NotesApiActions, NotesListPageActions } from './notes.actions';
import { notesSelectors } from './notes.selectors';
import { deleteNote, emailNotes } from './shared-note-effects';

const openNote = (noteId: number) => NavigationActions.goToAppPage({ urlSegments: [ROUTE_PATHS.note, noteId] });

@Injectable()
export class NotesListPageEffects {
  private readonly actions$ = inject(Actions);
  private readonly analytics = inject(AnalyticsService);
  private readonly api = inject(NotesApiService);
  private readonly notes = inject(Store).selectSignal(notesSelectors.selectAllNotes);
  private readonly person = inject(Store).selectSignal(AuthenticationSelectors.selectAuthenticatedPerson);
  private readonly notesSync = inject(NotesSyncService);
  private readonly text = injectText();
  private readonly writes = inject(NoteWriteQueue);

  readonly load$ = createEffect(() =>
    readLive({
      on: [NotesListPageActions.enterPage],
      until: [NotesListPageActions.leavePage],
      isUnannounced: true,
      read: () =>
        this.person()
          ? this.notesSync.read().pipe(map((notes) => NotesApiActions.loadNotesListPageDataSuccess({ notes })))
          : of(NavigationActions.goToAppPage({ urlSegments: [ROUTE_PATHS.login] })),
      failure: NotesApiActions.loadNotesListPageDataFailure,
    }),
  );

  readonly sendPageView$ = createEffect(
    () =>
      this.actions$.pipe(
        ofType(NotesListPageActions.enterPage),
        map(() => this.person()),
        filter(Boolean),
        tap(({ user }) => this.analytics.viewPage('user_notes', user)),
      ),
    { dispatch: false },
  );

  readonly deleteNotes$ = createEffect(() =>
    this.actions$.pipe(
      ofType(NotesListPageActions.deleteNotes),
      mergeMap(({ noteIds }) => noteIds.map((id) => NotesListPageActions.deleteNote({ id }))),
    ),
  );

  readonly deleteNote$ = createEffect(() => deleteNote(NotesListPageActions.deleteNote));

  readonly emailNotes$ = createEffect(() => emailNotes(NotesListPageActions.emailNotes));

  readonly createNote$ = createEffect(() =>
    write({
      on: [NotesListPageActions.createNote],
      queue: this.writes,
      send: (_, appName) => {
        const person = this.person();
        if (!person) return EMPTY;
        const title = this.text('NOTES_GENERAL_NOTE');
        return this.api
          .createNote(appName, { title, app: appName, user: person.user }, this.notes())
          .pipe(map((note) => NotesApiActions.createNoteSuccess({ note })));
      },
      failure: NotesApiActions.createNoteFailure,
    }),
  );

  readonly openSelectedNote$ = createEffect(() =>
    this.actions$.pipe(
      ofType(NotesListPageActions.selectNote),
      map(({ noteId }) => openNote(noteId)),
    ),
  );

  readonly openCreatedNote$ = createEffect(() =>
    this.actions$.pipe(
      ofType(NotesListPageActions.createNote),
      switchMap(() =>
        this.actions$.pipe(
          ofType(NotesApiActions.createNoteSuccess),
          take(1),
          takeUntil(this.actions$.pipe(ofType(NotesListPageActions.leavePage))),
        ),
      ),
      map(({ note }) => openNote(note.id)),
    ),
  );
}
