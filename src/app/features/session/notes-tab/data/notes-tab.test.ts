import { TestBed } from '@angular/core/testing';
import type { SessionRecord } from '@features/agenda/data/session.model';
import { noteContentOf, EMPTY_NOTE, injectNoteDrafts, newNoteDraftId } from '@features/notes/data/note-drafts';
import type { Note } from '@features/notes/data/note.model';
import { setUpStore } from '@testing/store-test-bed';
import { beforeEach, expect, test, vi } from 'vitest';
import { AgendaSessionActions } from '../../data/agenda-session.actions';
import { provideSessionNotesTab } from '../notes-tab.providers';
import { AgendaSessionNotesTabActions as Tab } from './notes-tab.actions';
import { sessionNotesTabFeature } from './notes-tab.reducer';

const session = { id: 202 } as SessionRecord;
const NEW = newNoteDraftId(202);
const NOTE: Note = { id: 1, title: 'Streets', body: '', images: [], app: 'demo', user: 9, created: '2026-06-10' };

beforeEach(() => sessionStorage.clear());

/** Opens the tab as after a reload of the app, with only what the browser's tab has stored. */
function openTab(server: Note[] = [{ ...NOTE }]) {
  TestBed.resetTestingModule();
  const store = setUpStore(provideSessionNotesTab());
  const drafts = TestBed.runInInjectionContext(injectNoteDrafts);
  const state = () => store.read(sessionNotesTabFeature.selectSessionNotesTabState);
  const answerRead = () => store.respond('/me/notes/', structuredClone(server));
  const draftId = () => state().detailState?.draftId ?? 1;
  store.dispatch(Tab.initialiseComponent({ sessionId: 202 }));
  answerRead();
  return {
    ...store,
    drafts,
    server,
    state,
    answerRead,
    type: (body: string, at = draftId()) => {
      const note = state().notes.find(({ id }) => id === at) ?? EMPTY_NOTE;
      drafts.set(at, { ...(drafts.get(at) ?? noteContentOf(note)), title: 'Streets', body }, noteContentOf(note));
    },
    save: () => {
      const { formId } = state().detailState ?? { formId: 0 };
      store.dispatch(Tab.saveNote({ session, formId, draftId: draftId() }));
    },
    autoSave: () => store.dispatch(Tab.autoSaveNote({ noteId: 1 })),
    /** Lets the server store the one write that is on its way, and returns what was sent. The answer may get lost. */
    store: ({ isAnswered = true } = {}) => {
      const write = store.request('/me/notes/');
      const sent = write.request.body as Partial<Note>;
      let note = server.find(({ id }) => write.request.url.endsWith(`/${id}/`));
      if (note) Object.assign(note, sent);
      else server.push((note = { ...NOTE, ...sent, id: server.length + 1 }));
      if (isAnswered) write.flush({ ...note });
      else write.flush({}, { status: 502, statusText: 'Lost' });
      return sent;
    },
  };
}

test('what is typed while a note saves itself follows in turn, and the next visit waits for it', () => {
  const { dispatch, type, autoSave, answerRead, store, requests, state, toasts } = openTab();
  type('a');
  autoSave();
  autoSave();
  answerRead();
  type('ab');
  dispatch(AgendaSessionActions.leavePage());
  dispatch(AgendaSessionActions.enterPage({ sessionId: 202, moduleId: 2 }));
  dispatch(Tab.initialiseComponent({ sessionId: 202 }));

  expect(store()).toMatchObject({ body: 'a' });
  answerRead();
  expect(store()).toMatchObject({ body: 'ab' });
  answerRead();
  autoSave();
  expect(requests('/me/notes/')).toEqual([]);
  expect(state().notes).toEqual([{ ...NOTE, body: 'ab' }]);
  expect(toasts()).toEqual(Array(2).fill('AGENDA_SESSION_NOTES_TAB_AUTOSAVE_TOAST'));
});

test('words that could not be saved go into the newer text, and those whose answer was lost are not doubled', async () => {
  const { type, autoSave, answerRead, respondWithError, store, server, drafts, toasts } = openTab();
  type('Mine');
  autoSave();
  answerRead();
  respondWithError('/me/notes/1/');
  Object.assign(server[0] ?? {}, { body: 'Theirs' });
  autoSave();
  answerRead();
  expect(await vi.waitFor(() => store({ isAnswered: false }), 10_000)).toMatchObject({ body: 'Theirs\n\nMine' });

  type('Theirs, and mine');
  autoSave();
  answerRead();
  expect(store()).toMatchObject({ body: 'Theirs, and mine' });
  expect(drafts.get(1)).toBeUndefined();
  expect(toasts().filter((text) => text === 'DRAFT_CHANGED_ELSEWHERE')).toHaveLength(1);
});

test('a new note is created once, by Save alone, and keeps what was typed while it was sent', () => {
  const { dispatch, type, save, answerRead, respondWithError, store, requests, state } = openTab();
  dispatch(Tab.createNote({ sessionId: 202 }));
  type('a');
  save();
  respondWithError('/me/notes/');
  dispatch(Tab.navigateToList());
  dispatch(Tab.createNote({ sessionId: 202 }));
  save();
  save();
  type('ab');
  expect(store()).toMatchObject({ body: 'a', object_id: 202, content_object: session, content_type: 'session' });
  expect(state().detailState).toBeNull();
  answerRead();
  expect(store()).toMatchObject({ body: 'ab' });
  expect(requests('/me/notes/')).toEqual([]);
});

test('a new note whose answer is lost is stored once, also where the server can only be asked at the next save', () => {
  const { dispatch, type, save, answerRead, respondWithError, store, requests, server, state, toasts } = openTab();
  dispatch(Tab.createNote({ sessionId: 202 }));
  type('a');
  save();
  store({ isAnswered: false });
  respondWithError('/me/notes/', 502);
  expect(toasts()).toEqual(['NOTES_NOT_UPLOADED']);
  type('ab');
  save();
  answerRead();
  answerRead();
  expect(store()).toMatchObject({ body: 'ab' });
  expect(state().detailState).toBeNull();

  dispatch(Tab.createNote({ sessionId: 202 }));
  type('a');
  save();
  store({ isAnswered: false });
  answerRead();
  expect(state().notes.map(({ id }) => id)).toEqual([1, 2, 3]);
  expect([requests('/me/notes/'), server.length]).toEqual([[], 3]);
});

test('a new note waits for its writer, and is known again if it was stored when its page had gone', () => {
  const first = openTab();
  first.dispatch(Tab.createNote({ sessionId: 202 }));
  first.type('a');
  const second = openTab(first.server);
  expect(second.state().detailState?.draftId).toBe(NEW);
  second.save();
  second.type('ab');
  second.server.push({ ...NOTE, id: 2, body: 'a', object_id: 202 });
  const third = openTab(second.server);
  expect(third.state().detailState?.draftId).toBe(2);
  expect([third.drafts.get(NEW), third.drafts.get(2)?.body]).toEqual([undefined, 'ab']);
});

test('a ticked note is no longer ticked after "Cancel"', () => {
  const { dispatch, state } = openTab();
  dispatch(Tab.startDeleteMode());
  dispatch(Tab.toggleNoteSelectionForDelete({ noteId: 1 }));
  expect(state().selectedNotes).toEqual([1]);
  dispatch(Tab.stopDeleteMode());
  expect(state().selectedNotes).toEqual([]);
});

test('deleting the open note sends no closing save', () => {
  const { dispatch, type, autoSave, request, requests } = openTab();
  dispatch(Tab.viewNote({ noteId: 1 }));
  type('a');
  dispatch(Tab.deleteSelectedNote());
  autoSave();
  const deletion = request('/me/notes/1/');
  expect(deletion.request.method).toBe('DELETE');
  deletion.flush(null);
  expect(requests('/me/notes/1/')).toEqual([]);
});
