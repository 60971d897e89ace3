import { parseId } from '@core/api/http/api-path';
import { RouterSelectors } from '@core/routing/router.selectors';
import { createSelector } from '@ngrx/store';
import { newestFirst, notesOfType } from './note-rules';
import { NoteTypeEnum } from './note.model';
import { notesFeature } from './notes.reducer';

const { selectNotes, selectNotesListPageState, selectNotePageState } = notesFeature;

const TABS = [
  { noteType: NoteTypeEnum.all, title: 'NOTES_ALL' },
  { noteType: NoteTypeEnum.session, title: 'NOTES_SESSIONS' },
  { noteType: NoteTypeEnum.general, title: 'NOTES_GENERAL' },
];

export const notesSelectors = {
  selectAllNotes: selectNotes,

  selectListView: createSelector(selectNotesListPageState, selectNotes, (page, notes) => ({
    ...page,
    notes: notesOfType(notes, page.visibleNoteType).sort(newestFirst),
    tabs: TABS.filter(({ noteType }) => noteType === NoteTypeEnum.all || notesOfType(notes, noteType).length > 0),
  })),

  selectNoteView: createSelector(selectNotePageState, selectNotes, (page, notes) => ({
    status: page.status,
    note: page.status === 'loaded' ? notes.find(({ id }) => id === page.noteId) : undefined,
    submittingNote: page.submittingNote,
    uploadingImage: page.uploads > 0,
  })),

  selectTitle: createSelector(
    selectNotes,
    RouterSelectors.selectRouteParam('noteId'),
    (notes, noteId) => notes.find(({ id }) => id === parseId(noteId))?.title,
  ),
};
