import type { LoadStatus } from '@core/data/loading/load-status';
import { createFeature, createReducer, on } from '@ngrx/store';
import { upsertNote } from './note-rules';
import { NoteTypeEnum, type Note, type NoteType } from './note.model';
import { NotePageActions, NotesApiActions, NotesListPageActions } from './notes.actions';

interface NotesListPageState {
  status: LoadStatus;
  creatingNote: boolean;
  submittingEmailNotes: boolean;
  visibleNoteType: NoteType;
}

interface NotePageState {
  noteId: number | null;
  status: LoadStatus;
  /** The number of images that are being uploaded or attached to the note. */
  uploads: number;
  submittingNote: boolean;
}

interface NotesState {
  /**
   * Kept when the user leaves a page, so that a note's page can show the note's title immediately. The note itself
   * appears only after the page has reloaded the notes.
   */
  notes: Note[];
  notesListPageState: NotesListPageState;
  notePageState: NotePageState;
}

const initialState: NotesState = {
  notes: [],
  notesListPageState: {
    status: 'loading',
    creatingNote: false,
    submittingEmailNotes: false,
    visibleNoteType: NoteTypeEnum.all,
  },
  notePageState: { noteId: null, status: 'loading', uploads: 0, submittingNote: false },
};

function changeList(state: NotesState, change: Partial<NotesListPageState>): NotesState {
  return { ...state, notesListPageState: { ...state.notesListPageState, ...change } };
}

/** With a `noteId`, changes the page's state only if that note is open. */
function changePage(
  state: NotesState,
  change: Partial<NotePageState>,
  noteId = state.notePageState.noteId,
): NotesState {
  const page = state.notePageState;
  return noteId === page.noteId ? { ...state, notePageState: { ...page, ...change } } : state;
}

function withEndedUpload(state: NotesState, noteId?: number): NotesState {
  return changePage(state, { uploads: Math.max(0, state.notePageState.uploads - 1) }, noteId);
}

function withStoredNote(state: NotesState, { note }: { note: Note }): NotesState {
  return { ...state, notes: upsertNote(state.notes, note) };
}

export const notesFeature = createFeature({
  name: 'notes',
  reducer: createReducer(
    initialState,
    on(NotesListPageActions.enterPage, NotesListPageActions.leavePage, (state) =>
      changeList(state, initialState.notesListPageState),
    ),
    on(NotesListPageActions.selectNoteType, (state, { noteType }) => changeList(state, { visibleNoteType: noteType })),
    on(NotesApiActions.loadNotesListPageDataSuccess, (state, { notes }) =>
      changeList({ ...state, notes }, { status: 'loaded' }),
    ),
    on(NotesApiActions.loadNotesListPageDataFailure, (state) =>
      changeList({ ...state, notes: [] }, { status: 'failed' }),
    ),
    on(NotesApiActions.deleteNoteSuccess, (state, { id }) => ({
      ...state,
      notes: state.notes.filter((note) => note.id !== id),
    })),
    on(NotesListPageActions.createNote, (state) => changeList(state, { creatingNote: true })),
    on(NotesApiActions.createNoteSuccess, (state, response) =>
      changeList(withStoredNote(state, response), { creatingNote: false }),
    ),
    on(NotesApiActions.createNoteFailure, (state) => changeList(state, { creatingNote: false })),
    on(NotesListPageActions.emailNotes, (state) => changeList(state, { submittingEmailNotes: true })),
    on(NotesApiActions.emailNotesSuccess, NotesApiActions.emailNotesFailure, (state) =>
      changeList(state, { submittingEmailNotes: false }),
    ),

    on(NotePageActions.enterPage, (state, { noteId }) => ({
      ...state,
      // If the URL has no valid id, `noteId` is NaN. Stores null instead, because `changePage` compares ids, and NaN
      // doesn't equal itself.
      notePageState: { ...initialState.notePageState, noteId: noteId || null },
    })),
    on(NotePageActions.leavePage, (state) => changePage(state, initialState.notePageState)),
    on(NotesApiActions.loadNotePageDataSuccess, (state, { notes }) =>
      changePage({ ...state, notes }, { status: 'loaded' }),
    ),
    on(NotesApiActions.loadNotePageDataFailure, (state) => changePage({ ...state, notes: [] }, { status: 'failed' })),
    on(NotePageActions.imageUploadStart, (state) => changePage(state, { uploads: state.notePageState.uploads + 1 })),
    on(NotePageActions.imageUploadFailure, (state) => withEndedUpload(state)),
    on(NotesApiActions.updateNoteImagesSuccess, (state, response) =>
      withEndedUpload(withStoredNote(state, response), response.note.id),
    ),
    on(NotesApiActions.updateNoteImagesFailure, (state, { noteId }) => withEndedUpload(state, noteId)),
    on(NotesApiActions.deleteNoteImageSuccess, withStoredNote),
    on(NotePageActions.submitNote, (state) => changePage(state, { submittingNote: true })),
    on(NotesApiActions.submitNoteSuccess, (state, response) =>
      changePage(withStoredNote(state, response), { submittingNote: false }, response.note.id),
    ),
    on(NotesApiActions.submitNoteFailure, (state, { noteId }) => changePage(state, { submittingNote: false }, noteId)),
  ),
});
