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

/** Opens the tab as after a reload of the app, with only the drafts that `sessionStorage` contains. */
function openTab(server: Note[] = [{ ...NOTE }]) {
  TestBed.resetTestingModule();
  const store = setUpStore(provideSessionNotesTab());
  const drafts = TestBed.runInInjectionContext(injectNoteDrafts);
  const state = () => store.read(sessionNotesTabFeature.selectSessionNotesTabState);
  const respondToRead = () => store.respond('/me/notes/', structuredClone(server));
  const draftId = () => state().detailState?.draftId ?? 1;
  store.dispatch(Tab.initialiseComponent({ sessionId: 202 }));
  respondToRead();
  return {
    ...store,
    drafts,
    server,
    state,
    respondToRead,
    type: (body: string, at = draftId()) => {
      const note = state().notes.find(({ id }) => id === at) ?? EMPTY_NOTE;
      drafts.set(at, { ...(drafts.get(at) ?? noteContentOf(note)), title: 'Streets', body }, noteContentOf(note));
    },
    save: () => {
      const { formId } = state().detailState ?? { formId: 0 };
      store.dispatch(Tab.saveNote({ session, formId, draftId: draftId() }));
    },
    autoSave: () => store.dispatch(Tab.autoSaveNote({ noteId: 1 })),
    /**
     * Stores the pending write on the server, and returns its body. If `hasResponse` is `false`, the response is lost.
     */
    store: ({ hasResponse = true } = {}) => {
      const write = store.request('/me/notes/');
      const sent = write.request.body as Partial<Note>;
      let note = server.find(({ id }) => write.request.url.endsWith(`/${id}/`));
      if (note) Object.assign(note, sent);
      else server.push((note = { ...NOTE, ...sent, id: server.length + 1 }));
      if (hasResponse) write.flush({ ...note });
      else write.flush({}, { status: 502, statusText: 'Lost' });
      return sent;
    },
  };
}

test('text typed during an autosave is saved next, and the reopened tab waits for that', () => {
  const { dispatch, type, autoSave, respondToRead, store, requests, state, toasts } = openTab();
  type('a');
  autoSave();
  autoSave();
  respondToRead();
  type('ab');
  dispatch(AgendaSessionActions.leavePage());
  dispatch(AgendaSessionActions.enterPage({ sessionId: 202, moduleId: 2 }));
  dispatch(Tab.initialiseComponent({ sessionId: 202 }));

  expect(store()).toMatchObject({ body: 'a' });
  respondToRead();
  expect(store()).toMatchObject({ body: 'ab' });
  respondToRead();
  autoSave();
  expect(requests('/me/notes/')).toEqual([]);
  expect(state().notes).toEqual([{ ...NOTE, body: 'ab' }]);
  expect(toasts()).toEqual(Array(2).fill('AGENDA_SESSION_NOTES_TAB_AUTOSAVE_TOAST'));
});

test('unsaved text is merged into a newer version, and not duplicated if the response is lost', async () => {
  const { type, autoSave, respondToRead, respondWithError, store, server, drafts, toasts } = openTab();
  type('Mine');
  autoSave();
  respondToRead();
  respondWithError('/me/notes/1/');
  Object.assign(server[0] ?? {}, { body: 'Theirs' });
  autoSave();
  respondToRead();
  expect(await vi.waitFor(() => store({ hasResponse: false }), 10_000)).toMatchObject({ body: 'Theirs\n\nMine' });

  type('Theirs, and mine');
  autoSave();
  respondToRead();
  expect(store()).toMatchObject({ body: 'Theirs, and mine' });
  expect(drafts.get(1)).toBeUndefined();
  expect(toasts().filter((text) => text === 'DRAFT_CHANGED_ELSEWHERE')).toHaveLength(1);
});

test('Save creates a new note once, and then saves the text that was typed meanwhile', () => {
  const { dispatch, type, save, respondToRead, respondWithError, store, requests, state } = openTab();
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
  respondToRead();
  expect(store()).toMatchObject({ body: 'ab' });
  expect(requests('/me/notes/')).toEqual([]);
});

test("a new note is stored only once if the response is lost, even if the notes can't be reloaded either", () => {
  const { dispatch, type, save, respondToRead, respondWithError, store, requests, server, state, toasts } = openTab();
  dispatch(Tab.createNote({ sessionId: 202 }));
  type('a');
  save();
  store({ hasResponse: false });
  respondWithError('/me/notes/', 502);
  expect(toasts()).toEqual(['NOTES_NOT_UPLOADED']);
  type('ab');
  save();
  respondToRead();
  respondToRead();
  expect(store()).toMatchObject({ body: 'ab' });
  expect(state().detailState).toBeNull();

  dispatch(Tab.createNote({ sessionId: 202 }));
  type('a');
  save();
  store({ hasResponse: false });
  respondToRead();
  expect(state().notes.map(({ id }) => id)).toEqual([1, 2, 3]);
  expect([requests('/me/notes/'), server.length]).toEqual([[], 3]);
});

test('a new note reopens after a reload, and is recognised if the server has stored it', () => {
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

test('"Cancel" deselects the notes that were selected for deletion', () => {
  const { dispatch, state } = openTab();
  dispatch(Tab.startDeleteMode());
  dispatch(Tab.toggleNoteSelectionForDelete({ noteId: 1 }));
  expect(state().selectedNotes).toEqual([1]);
  dispatch(Tab.stopDeleteMode());
  expect(state().selectedNotes).toEqual([]);
});

test("deleting the open note doesn't save it first", () => {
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
