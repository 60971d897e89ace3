import { inject, Injectable } from '@angular/core';
import { AnalyticsOptionsService } from '@core/analytics/analytics-options.service';
import { AnalyticsService } from '@core/analytics/analytics.service';
import { injectAppName } from '@core/app-core/current-app-name';
import { AuthenticationSelectors } from '@core/authentication/authentication.selectors';
import { LOGIN_ENDED } from '@core/authentication/login-ended';
import { readLatest } from '@core/loading/read-latest';
import { ToastService } from '@core/notifications/toast.service';
import { NavigationActions } from '@core/routing/navigation.actions';
import { ROUTE_PATHS } from '@core/routing/route-paths';
import { exhaustMapBy } from '@core/streams/exhaust-map-by';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { Store } from '@ngrx/store';
import { TranslateService } from '@ngx-translate/core';
import { concatMap, exhaustMap, filter, map, mergeMap, switchMap, take, takeUntil, tap } from 'rxjs';
import { injectWriteEnding } from './note-write';
import { NotesApiService } from './notes-api.service';
import { NotesLoaderService } from './notes-loader.service';
import { NotesApiActions, NotesListPageActions } from './notes.actions';

const openNote = (noteId: number) => NavigationActions.goToAppPage({ urlSegments: [ROUTE_PATHS.note, noteId] });

@Injectable()
export class NotesListPageEffects {
  private readonly actions$ = inject(Actions);
  private readonly analytics = inject(AnalyticsService);
  private readonly analyticsOptions = inject(AnalyticsOptionsService);
  private readonly api = inject(NotesApiService);
  private readonly appName = injectAppName();
  private readonly endWrite = injectWriteEnding();
  private readonly loader = inject(NotesLoaderService);
  private readonly person = inject(Store).selectSignal(AuthenticationSelectors.selectAuthenticatedPerson);
  private readonly toastService = inject(ToastService);
  private readonly translate = inject(TranslateService);

  readonly load$ = createEffect(() =>
    readLatest({
      on: [NotesListPageActions.enterPage],
      until: [NotesListPageActions.leavePage, ...LOGIN_ENDED],
      read: () => this.loader.load((notes) => NotesApiActions.loadNotesListPageDataSuccess({ notes })),
      failure: NotesApiActions.loadNotesListPageDataFailure,
    }),
  );

  readonly sendPageView$ = createEffect(
    () =>
      this.actions$.pipe(
        ofType(NotesListPageActions.enterPage),
        map(() => this.person()),
        filter(Boolean),
        tap(({ user }) => this.analytics.emit(this.analyticsOptions.viewPage('user_notes', user))),
      ),
    { dispatch: false },
  );

  readonly deleteNotes$ = createEffect(() =>
    this.actions$.pipe(
      ofType(NotesListPageActions.deleteNotes),
      mergeMap(({ noteIds }) => noteIds.map((id) => NotesListPageActions.deleteNote({ id }))),
    ),
  );

  readonly deleteNote$ = createEffect(() =>
    this.actions$.pipe(
      ofType(NotesListPageActions.deleteNote),
      exhaustMapBy(
        ({ id }) => id,
        ({ id }) =>
          this.api.deleteNote(this.appName(), id).pipe(
            map(() => NotesApiActions.deleteNoteSuccess({ id })),
            this.endWrite(NotesApiActions.deleteNoteFailure),
          ),
      ),
    ),
  );

  readonly emailNotes$ = createEffect(() =>
    this.actions$.pipe(
      ofType(NotesListPageActions.emailNotes),
      exhaustMap(() =>
        this.api.emailNotes(this.appName()).pipe(
          tap(() => this.toastService.success('NOTES_EMAIL_TOAST')),
          map(() => NotesApiActions.emailNotesSuccess()),
          this.endWrite(NotesApiActions.emailNotesFailure),
        ),
      ),
    ),
  );

  readonly createNote$ = createEffect(() =>
    this.actions$.pipe(
      ofType(NotesListPageActions.createNote),
      map(() => this.person()),
      filter(Boolean),
      exhaustMap(({ user }) => {
        const title = this.translate.instant('NOTES_GENERAL_NOTE') as string;
        return this.api.createNote(this.appName(), { title, app: this.appName(), user }).pipe(
          concatMap((note) => this.loader.reloadAfter(note)),
          map(NotesApiActions.createNoteSuccess),
          this.endWrite(NotesApiActions.createNoteFailure),
        );
      }),
    ),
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
