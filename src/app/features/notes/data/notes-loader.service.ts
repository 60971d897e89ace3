import { inject, Service } from '@angular/core';
import { injectAppName } from '@core/app-core/current-app-name';
import { AuthenticationSelectors } from '@core/authentication/authentication.selectors';
import { givenUpIfSilent } from '@core/http/silence.interceptor';
import { NavigationActions } from '@core/routing/navigation.actions';
import { ROUTE_PATHS } from '@core/routing/route-paths';
import { Store, type Action } from '@ngrx/store';
import { catchError, map, of, type Observable } from 'rxjs';
import { NoteWritesService } from './note-writes.service';
import type { Note } from './note.model';
import { NotesApiService } from './notes-api.service';
import type { WrittenNote } from './notes.actions';

/** How both notes pages get the list: on entering, and again after a change. */
@Service()
export class NotesLoaderService {
  private readonly api = inject(NotesApiService);
  private readonly appName = injectAppName();
  private readonly person = inject(Store).selectSignal(AuthenticationSelectors.selectAuthenticatedPerson);
  private readonly writes = inject(NoteWritesService);

  load(loaded: (notes: Note[]) => Action): Observable<Action> {
    if (!this.person()) return of(NavigationActions.goToAppPage({ urlSegments: [ROUTE_PATHS.login] }));
    const notes$ = this.writes.upToDate(this.api.getNotes(this.appName()));
    return this.writes.letThrough(notes$).pipe(map(loaded));
  }

  /** Never fails: the note is saved, and trying again would only save it twice. */
  reloadAfter(note: Note): Observable<WrittenNote> {
    return givenUpIfSilent(this.api.getNotes(this.appName())).pipe(
      map((notes) => ({ note, notes })),
      catchError(() => of({ note })),
    );
  }
}
