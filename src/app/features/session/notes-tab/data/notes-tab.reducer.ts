import type { LoadStatus } from '@core/data/loading/load-status';
import { toggled } from '@core/util/collections/toggled';
import { newNoteDraftId, type NoteDraftId } from '@features/notes/data/note-drafts';
import { upsertNote } from '@features/notes/data/note-rules';
import type { Note } from '@features/notes/data/note.model';
import { NotesApiActions } from '@features/notes/data/notes.actions';
import { createFeature, createReducer, on } from '@ngrx/store';
import { AgendaSessionActions } from '../../data/agenda-session.actions';
import {
  AgendaSessionNotesTabApiActions as Api,
  AgendaSessionNotesTabActions as Tab,
  type CreatedNoteIds,
} from './notes-tab.actions';

/** The open form. It is part of the state, so that it stays open when the user switches tabs. */
export interface OpenNoteForm {
  /** Distinguishes this form from an earlier one whose save is still pending. */
  formId: number;
  draftId: NoteDraftId;
}

interface NotesTabState {
  status: LoadStatus;
  /** All of the user's notes, not only the ones on this session. */
  notes: Note[];
  detailState: OpenNoteForm | null;
  lastFormId: number;
  deleteMode: boolean;
  selectedNotes: number[];
}

const initialState: NotesTabState = {
  status: 'loading',
  notes: [],
  detailState: null,
  lastFormId: 0,
  deleteMode: false,
  selectedNotes: [],
};

function openForm(state: NotesTabState, draftId: NoteDraftId): NotesTabState {
  const formId = state.lastFormId + 1;
  return { ...state, lastFormId: formId, detailState: { formId, draftId } };
}

/** Once the server has stored a new note, the note's open form continues with the stored note's id. */
function withStoredNoteId(form: OpenNoteForm | null, { draftId, noteId }: CreatedNoteIds): OpenNoteForm | null {
  return form?.draftId === draftId ? { ...form, draftId: noteId } : form;
}

function withSavedNote(state: NotesTabState, { note }: { note: Note }): NotesTabState {
  return state.status === 'loaded' ? { ...state, notes: upsertNote(state.notes, note) } : state;
}

export const sessionNotesTabFeature = createFeature({
  name: 'sessionNotesTab',
  reducer: createReducer(
    initialState,
    on(AgendaSessionActions.enterPage, AgendaSessionActions.leavePage, ({ lastFormId }) => ({
      ...initialState,
      lastFormId,
    })),

    on(Tab.initialiseComponent, (state) =>
      state.status === 'failed' ? { ...state, status: 'loading' as const } : state,
    ),
    on(Api.fetchNotesSuccess, (state, { notes, created }) => ({
      ...state,
      status: 'loaded' as const,
      notes,
      detailState: created ? withStoredNoteId(state.detailState, created) : state.detailState,
    })),
    on(Api.fetchNotesFailure, (state) => ({ ...state, status: 'failed' as const })),

    on(Tab.viewNote, (state, { noteId }) => openForm(state, noteId)),
    on(Tab.createNote, (state, { sessionId }) => openForm(state, newNoteDraftId(sessionId))),
    on(Tab.navigateToList, (state) => ({ ...state, detailState: null })),

    on(Api.autoSaveNoteSuccess, withSavedNote),
    on(Api.saveNoteSuccess, (state, { note, formId, draftId }) => ({
      ...withSavedNote(state, { note }),
      detailState:
        state.detailState?.formId === formId ? null : withStoredNoteId(state.detailState, { draftId, noteId: note.id }),
    })),

    on(Tab.startDeleteMode, (state) => ({ ...state, deleteMode: true })),
    on(Tab.stopDeleteMode, (state) => ({ ...state, deleteMode: false, selectedNotes: [] })),
    on(Tab.toggleNoteSelectionForDelete, (state, { noteId }) => ({
      ...state,
      selectedNotes: [...toggled(new Set(state.selectedNotes), noteId)],
    })),
    on(NotesApiActions.deleteNoteSuccess, (state, { id }) => ({
      ...state,
      notes: state.notes.filter((note) => note.id !== id),
      detailState: state.detailState?.draftId === id ? null : state.detailState,
    })),
  ),
});
