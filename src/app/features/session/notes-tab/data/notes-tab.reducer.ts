import { toggled } from '@core/collections/toggled';
import type { LoadStatus } from '@core/loading/load-status';
import { withNote } from '@features/notes/data/note-rules';
import type { Note, NoteContent } from '@features/notes/data/note.model';
import { createFeature, createReducer, on } from '@ngrx/store';
import { AgendaSessionActions } from '../../data/agenda-session.actions';
import { contentOf, isSameContent } from './note-content';
import {
  AgendaSessionNotesTabApiActions as Api,
  AgendaSessionNotesTabActions as Tab,
  type SavedNote,
} from './notes-tab.actions';

/** The open form. It is held here, so that it is still there after a look at another tab. */
export interface DetailState {
  /** Tells this form from an earlier one whose answer is still to come. */
  formId: number;
  /** Null until a new note is created. */
  noteId: number | null;
  /** Where a new note belongs. */
  sessionId?: number;
  content: NoteContent;
  uploads: number;
  saving: boolean;
}

interface NotesTabState {
  status: LoadStatus;
  /** All of the user's notes, whatever they are about. */
  notes: Note[];
  /** Edited copies that the server does not have yet. They outlive the visit, for its closing save. */
  unsaved: Note[];
  detailState: DetailState | null;
  /** New notes that were typed and not saved. Each opens again with its session. */
  leftForms: DetailState[];
  lastFormId: number;
  deleteMode: boolean;
  selectedNotes: number[];
  emailing: boolean;
}

const initialState: NotesTabState = {
  status: 'loading',
  notes: [],
  unsaved: [],
  detailState: null,
  leftForms: [],
  lastFormId: 0,
  deleteMode: false,
  selectedNotes: [],
  emailing: false,
};

const noteIn = (notes: Note[], noteId: number | null) => notes.find(({ id }) => id === noteId);
/** As the user last left it. Once the page is left, only the unsaved copies are held. */
export const latestCopy = ({ unsaved, notes }: NotesTabState, noteId: number | null) =>
  noteIn(unsaved, noteId) ?? noteIn(notes, noteId);
const without = (notes: Note[], noteId: number) => notes.filter(({ id }) => id !== noteId);

const EMPTY_NOTE: NoteContent = { title: '', body: '', images: [] };
const isBlank = ({ content }: DetailState) => isSameContent(content, EMPTY_NOTE);

/** What is typed for a session's new note, and not saved. */
export function newNoteOf({ detailState, leftForms }: NotesTabState, sessionId: number): NoteContent | undefined {
  const forms = [detailState ?? [], leftForms].flat();
  return forms.find((form) => form.sessionId === sessionId && !isBlank(form))?.content;
}

/** The page was reloaded while the note was being saved, or another browser tab has saved it. */
const isSavedElsewhere = (form: DetailState | null, notes: Note[]) =>
  form?.noteId === null && notes.some((note) => note.object_id === form.sessionId && isSameContent(note, form.content));

function openForm(state: NotesTabState, form: Pick<DetailState, 'noteId' | 'sessionId' | 'content'>): NotesTabState {
  const formId = state.lastFormId + 1;
  return { ...state, lastFormId: formId, detailState: { uploads: 0, saving: false, formId, ...form } };
}

/** Takes up a new note that was left, if there is one. */
function reopen(state: NotesTabState, isWanted: (form: DetailState) => boolean): NotesTabState | undefined {
  const form = state.leftForms.find(isWanted);
  return form && { ...state, detailState: form, leftForms: state.leftForms.filter((left) => left !== form) };
}

/** A new note is kept until it is saved: nobody asks before it closes, and the app itself moves people on. */
function closeForm(state: NotesTabState): NotesTabState {
  const { detailState: form, leftForms } = state;
  const isLeft = form?.noteId === null && !isBlank(form);
  return { ...state, detailState: null, leftForms: isLeft ? [...leftForms, { ...form, uploads: 0 }] : leftForms };
}

/** The end of a visit. */
function leave(state: NotesTabState): NotesTabState {
  const { unsaved, lastFormId, leftForms } = closeForm(state);
  return { ...initialState, unsaved, lastFormId, leftForms };
}

/** Given a form's id, only while that form is open. */
function changeForm(state: NotesTabState, change: (form: DetailState) => Partial<DetailState>, formId?: number) {
  const form = state.detailState;
  if (!form || (formId !== undefined && formId !== form.formId)) return state;
  return { ...state, detailState: { ...form, ...change(form) } };
}

function markUnsaved(
  state: NotesTabState,
  note: Note | undefined,
  content = state.detailState?.content,
): NotesTabState {
  return note && content ? { ...state, unsaved: withNote(state.unsaved, { ...note, ...content }) } : state;
}

/** Images ride along with a save that is due, but do not call for one. */
function changeImages(state: NotesTabState, change: (images: string[]) => string[]): NotesTabState {
  const changed = changeForm(state, ({ content }) => ({ content: { ...content, images: change(content.images) } }));
  return markUnsaved(changed, noteIn(state.unsaved, state.detailState?.noteId ?? null));
}

const uploadEnded = (state: NotesTabState) =>
  changeForm(state, ({ uploads }) => ({ uploads: Math.max(0, uploads - 1) }));

function saved(state: NotesTabState, { note, sent }: SavedNote): NotesTabState {
  return {
    ...state,
    notes: state.status === 'loaded' ? withNote(state.notes, note) : state.notes,
    unsaved: state.unsaved.filter((copy) => copy.id !== note.id || !isSameContent(copy, sent)),
  };
}

export const sessionNotesTabFeature = createFeature({
  name: 'sessionNotesTab',
  reducer: createReducer(
    initialState,
    on(AgendaSessionActions.leavePage, leave),
    on(AgendaSessionActions.enterPage, (state, { sessionId }) => {
      const left = leave(state);
      return reopen(left, (form) => form.sessionId === sessionId) ?? left;
    }),

    on(Tab.initialiseComponent, (state) =>
      state.status === 'failed' ? { ...state, status: 'loading' as const } : state,
    ),
    on(Api.fetchNotesSuccess, (state, { notes, saving }) => ({
      ...state,
      status: 'loaded' as const,
      notes,
      // A copy whose save has failed is a draft by now, and the note may have been changed elsewhere since.
      unsaved: state.unsaved.filter(({ id }) => saving.includes(id)),
      detailState: isSavedElsewhere(state.detailState, notes) ? null : state.detailState,
    })),
    on(Api.fetchNotesFailure, (state) => ({ ...state, status: 'failed' as const })),

    on(Tab.viewNote, (state, { noteId }) => {
      const note = latestCopy(state, noteId);
      return note ? openForm(state, { noteId, content: contentOf(note) }) : state;
    }),
    on(
      Tab.createNote,
      (state, { sessionId, content = EMPTY_NOTE }) =>
        reopen(state, (form) => form.sessionId === sessionId && !form.saving) ??
        openForm(state, { noteId: null, sessionId, content }),
    ),
    on(Tab.navigateToList, closeForm),
    on(Tab.closeForm, (state, { formId }) => changeForm(state, () => ({ uploads: 0 }), formId)),
    on(Tab.editNote, (state, { title, body }) => {
      const edited = changeForm(state, ({ content }) => ({ content: { ...content, title, body } }));
      return markUnsaved(edited, noteIn(state.notes, state.detailState?.noteId ?? null));
    }),

    on(Tab.imageUploadStart, (state) => changeForm(state, ({ uploads }) => ({ uploads: uploads + 1 }))),
    on(Tab.imageUploadFailure, uploadEnded),
    on(Tab.imageUploadSuccess, (state, { imageUrl }) =>
      changeImages(uploadEnded(state), (urls) => [...urls, imageUrl]),
    ),
    on(Tab.imageDelete, (state, { imageUrl }) => changeImages(state, (urls) => urls.filter((url) => url !== imageUrl))),

    on(Tab.saveNote, (state, { noteId }) =>
      markUnsaved(
        changeForm(state, () => ({ saving: true })),
        noteIn(state.notes, noteId),
      ),
    ),
    on(Api.autoSaveNoteSuccess, saved),
    on(Api.saveNoteSuccess, Api.createNoteSuccess, (state, answer) => {
      const isAnswered = ({ formId }: DetailState) => formId === answer.formId;
      const form = [state.detailState ?? [], state.leftForms].flat().find(isAnswered);
      // What was typed while the request was under way is left for the closing save.
      return {
        ...saved(markUnsaved(state, form && answer.note, form?.content), answer),
        detailState: form === state.detailState ? null : state.detailState,
        leftForms: state.leftForms.filter((left) => left !== form),
      };
    }),
    on(Api.saveNoteFailure, Api.createNoteFailure, (state, { formId }) => ({
      ...changeForm(state, () => ({ saving: false }), formId),
      leftForms: state.leftForms.map((left) => (left.formId === formId ? { ...left, saving: false } : left)),
    })),

    on(Tab.startDeleteMode, (state) => ({ ...state, deleteMode: true })),
    on(Tab.stopDeleteMode, (state) => ({ ...state, deleteMode: false, selectedNotes: [] })),
    on(Tab.toggleNoteSelectionForDelete, (state, { noteId }) => ({
      ...state,
      selectedNotes: [...toggled(new Set(state.selectedNotes), noteId)],
    })),
    on(Tab.deleteNote, (state, { id }) => ({ ...state, unsaved: without(state.unsaved, id) })),
    on(Api.deleteNoteSuccess, (state, { id }) => ({
      ...state,
      notes: without(state.notes, id),
      unsaved: without(state.unsaved, id),
      detailState: state.detailState?.noteId === id ? null : state.detailState,
    })),

    on(Tab.emailNotes, (state) => ({ ...state, emailing: true })),
    on(Api.emailNotesSuccess, Api.emailNotesFailure, (state) => ({ ...state, emailing: false })),
  ),
});
