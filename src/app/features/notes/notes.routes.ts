import type { Routes } from '@angular/router';
import { provideTitleSelector } from '@core/app/title/title-selectors';
import { provideNotFoundOn } from '@core/routing/not-found-failures';
import { provideEffects } from '@ngrx/effects';
import { provideState } from '@ngrx/store';
import { NotePageEffects } from './data/note-page.effects';
import { NotesListPageEffects } from './data/notes-list-page.effects';
import { NotesApiActions } from './data/notes.actions';
import { notesFeature } from './data/notes.reducer';
import { notesSelectors } from './data/notes.selectors';
import { NotePageComponent } from './pages/note-page/note-page.component';
import { NotesListPageComponent } from './pages/notes-list-page/notes-list-page.component';

export const USER_NOTES_ROUTES: Routes = [
  {
    path: '',
    component: NotesListPageComponent,
    providers: [provideState(notesFeature), provideEffects(NotesListPageEffects)],
  },
];

export const NOTE_ROUTES: Routes = [
  {
    path: ':noteId',
    component: NotePageComponent,
    providers: [
      provideState(notesFeature),
      provideEffects(NotePageEffects),
      provideTitleSelector('noteDetail', notesSelectors.selectTitle),
      provideNotFoundOn(NotesApiActions.noteNotFound),
    ],
  },
];
