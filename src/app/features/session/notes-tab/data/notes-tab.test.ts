import { TestBed } from '@angular/core/testing';
import { AppCoreActions } from '@core/app-core/app-core.actions';
import { StoredLoginService } from '@core/authentication/stored-login.service';
import { AUTH_STORAGE_KEYS } from '@core/storage/auth-storage-keys';
import type { SessionRecord } from '@features/agenda/data/session.model';
import { NoteDraftsService } from '@features/notes/data/note-drafts.service';
import type { Note } from '@features/notes/data/note.model';
import { setUpStore } from '@testing/store-test-bed';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { AgendaSessionActions } from '../../data/agenda-session.actions';
import { provideSessionNotesTab } from '../notes-tab.providers';
import { AgendaSessionNotesTabActions as Tab } from './notes-tab.actions';
import { sessionNotesTabFeature } from './notes-tab.reducer';

const session = { id: 202 } as SessionRecord;
const NOTE: Note = { id: 1, title: 'Streets', body: '', images: [], app: 'demo', user: 9, created: '2026-06-10' };

beforeEach(() => void vi.useFakeTimers());
afterEach(() => {
  vi.useRealTimers();
  localStorage.clear();
});

function openTab() {
  const store = setUpStore(provideSessionNotesTab());
  store.dispatch(Tab.initialiseComponent());
  store.answer('/me/notes/', [NOTE]);
  const state = () => store.read(sessionNotesTabFeature.selectSessionNotesTabState);
  return {
    ...store,
    state,
    type: (body: string) => store.dispatch(Tab.editNote({ title: 'Streets', body })),
    save: () => {
      const { formId, noteId } = state().detailState ?? { formId: 0, noteId: null };
      store.dispatch(Tab.saveNote({ session, formId, noteId }));
    },
    closeForm: () => store.dispatch(Tab.closeForm({ formId: state().lastFormId })),
    /** Accepts the one open write, and gives what it sent. */
    accept: (id = 1) => {
      const write = store.request('/me/notes/');
      write.flush({ ...(write.request.body as Note), id });
      return write.request.body as Note;
    },
  };
}

test('a note saves itself five seconds after the last change, and what is typed meanwhile follows', () => {
  const { dispatch, type, save, closeForm, accept, requests, state } = openTab();
  dispatch(Tab.viewNote({ noteId: 1 }));
  type('a');
  vi.advanceTimersByTime(4999);
  type('ab');
  vi.advanceTimersByTime(4999);
  expect(requests('/me/notes/')).toEqual([]);

  vi.advanceTimersByTime(1);
  type('abc');
  save();
  type('abcd');
  expect(accept().body).toBe('ab');
  expect(state().detailState?.content.body).toBe('abcd');
  type('abcde');
  expect(accept().body).toBe('abcd');
  expect(state().detailState).toBeNull();
  closeForm();
  expect(accept().body).toBe('abcde');
  expect(state().unsaved).toEqual([]);
});

test('leaving the page sends one closing save, with the images that the form held, and the next visit waits for it', () => {
  const { dispatch, type, save, closeForm, accept, answer, requests, state, toasts } = openTab();
  dispatch(Tab.viewNote({ noteId: 1 }));
  type('a');
  save();
  type('ab');
  dispatch(Tab.imageUploadSuccess({ imageUrl: 'slide' }));
  dispatch(AgendaSessionActions.leavePage());
  closeForm();
  dispatch(AgendaSessionActions.enterPage({ sessionId: session.id, moduleId: 2 }));
  dispatch(Tab.initialiseComponent());

  expect(accept().body).toBe('a');
  const closing = accept();
  expect(closing).toEqual({ ...NOTE, body: 'ab', images: ['slide'] });
  answer('/me/notes/', [closing]);
  vi.advanceTimersByTime(5000);
  expect(requests('/me/notes/')).toEqual([]);
  expect(state()).toMatchObject({ notes: [closing], unsaved: [] });
  expect(toasts()).toEqual(['AGENDA_SESSION_NOTES_TAB_AUTOSAVE_TOAST']);
});

test('text whose closing save failed is there when the note is opened again, also on the next visit', () => {
  const { dispatch, type, closeForm, accept, answer, refuse, state, toasts } = openTab();
  const visit = () => {
    dispatch(AgendaSessionActions.leavePage());
    dispatch(AgendaSessionActions.enterPage({ sessionId: session.id, moduleId: 2 }));
    dispatch(Tab.initialiseComponent());
    answer('/me/notes/', [NOTE]);
    dispatch(Tab.viewNote({ noteId: 1 }));
    return state().detailState?.content.body;
  };
  dispatch(Tab.viewNote({ noteId: 1 }));
  type('a');
  dispatch(Tab.navigateToList());
  closeForm();
  refuse('/me/notes/');

  dispatch(Tab.viewNote({ noteId: 1 }));
  expect(state().detailState?.content.body).toBe('a');
  expect(toasts()).toEqual(['NOTES_NOT_UPLOADED']);

  expect(visit()).toBe('a');
  closeForm();
  expect(accept().body).toBe('a');
  expect(visit()).toBe('');
});

test('the next visit shows what was saved elsewhere since, and drops no save that still waits', () => {
  const { dispatch, type, save, closeForm, accept, answer, refuse, request, requests, state } = openTab();
  const leave = () => {
    dispatch(AgendaSessionActions.leavePage());
    closeForm();
  };
  const comeBack = () => {
    dispatch(AgendaSessionActions.enterPage({ sessionId: session.id, moduleId: 2 }));
    dispatch(Tab.initialiseComponent());
  };
  dispatch(Tab.viewNote({ noteId: 1 }));
  type('a');
  leave();
  refuse('/me/notes/');
  // The note's own page takes up the draft, and saves it with more.
  TestBed.inject(NoteDraftsService).discard(1);
  comeBack();
  answer('/me/notes/', [{ ...NOTE, body: 'ab' }]);
  dispatch(Tab.viewNote({ noteId: 1 }));
  expect(state().detailState?.content.body).toBe('ab');
  closeForm();
  expect(requests('/me/notes/')).toEqual([]);

  type('abc');
  save();
  type('abcd');
  leave();
  comeBack();
  const slow = request('/me/notes/');
  vi.advanceTimersByTime(10_000);
  answer('/me/notes/', [{ ...NOTE, body: 'ab' }]);
  slow.flush({ ...NOTE, body: 'abc' });
  expect(accept().body).toBe('abcd');
});

test('a new note is created once, by Save alone, and keeps what was typed while it was sent', () => {
  const { dispatch, type, save, closeForm, accept, state } = openTab();
  dispatch(Tab.createNote({ sessionId: 202 }));
  type('a');
  dispatch(Tab.imageUploadStart());
  closeForm();
  expect(state().detailState).toMatchObject({ content: { body: 'a' }, uploads: 0 });

  save();
  save();
  type('ab');
  expect(accept(2)).toMatchObject({ body: 'a', object_id: 202, content_object: session, content_type: 'session' });
  expect(accept(2)).toMatchObject({ id: 2, body: 'ab' });
});

test('a new note that is not saved waits for its writer to come back to the session', () => {
  const { dispatch, type, save, closeForm, accept, state } = openTab();
  const open = () => state().detailState?.content.body;
  const visit = (sessionId: number) => {
    dispatch(AgendaSessionActions.leavePage());
    closeForm();
    dispatch(AgendaSessionActions.enterPage({ sessionId, moduleId: 2 }));
  };
  dispatch(Tab.createNote({ sessionId: 202 }));
  type('a');
  visit(203);
  expect(open()).toBeUndefined();
  visit(202);
  expect(open()).toBe('a');

  save();
  type('ab');
  visit(203);
  accept(2);
  expect(accept(2)).toMatchObject({ id: 2, body: 'ab' });
  visit(202);
  expect(open()).toBeUndefined();

  dispatch(Tab.createNote({ sessionId: 202 }));
  type('b');
  visit(203);
  // As after a reload.
  dispatch(AppCoreActions.initialiseApp({ appName: 'demo' }));
  visit(202);
  expect(open()).toBe('b');
  dispatch(Tab.navigateToList());
  expect(open()).toBeUndefined();
  dispatch(Tab.createNote({ sessionId: 202 }));
  expect(open()).toBe('b');
  dispatch(Tab.editNote({ title: '', body: '' }));
  visit(202);
  expect(open()).toBeUndefined();

  dispatch(Tab.createNote({ sessionId: 202 }));
  type('c');
  TestBed.inject(StoredLoginService).remove('demo');
  dispatch(AppCoreActions.initialiseApp({ appName: 'demo' }));
  visit(202);
  expect(open()).toBeUndefined();
});

test('a new note whose save fails after its form was closed is there for the next try', () => {
  const { dispatch, type, save, closeForm, refuse, accept, state } = openTab();
  dispatch(Tab.createNote({ sessionId: 202 }));
  type('a');
  save();
  dispatch(Tab.navigateToList());
  closeForm();
  refuse('/me/notes/');
  expect(state().detailState).toBeNull();

  dispatch(Tab.createNote({ sessionId: 202 }));
  save();
  expect(accept(2).body).toBe('a');
  expect(state()).toMatchObject({ detailState: null, leftForms: [] });
});

test('a new note whose answer is lost is stored once, also where the server can only be asked at the next save', () => {
  const { dispatch, type, save, accept, answer, refuse, requests, state, toasts } = openTab();
  const stored = { ...NOTE, id: 2, body: 'a', object_id: 202 };
  dispatch(Tab.createNote({ sessionId: 202 }));
  type('a');
  save();
  refuse('/me/notes/', 502);
  refuse('/me/notes/', 502);
  expect(toasts()).toEqual(['NOTES_NOT_UPLOADED']);
  type('ab');
  save();
  answer('/me/notes/', [NOTE, stored]);
  expect(accept(2)).toMatchObject({ id: 2, body: 'ab' });
  expect(state()).toMatchObject({ detailState: null, leftForms: [], unsaved: [] });

  dispatch(Tab.createNote({ sessionId: 202 }));
  type('a');
  save();
  refuse('/me/notes/', 502);
  answer('/me/notes/', [NOTE, { ...stored, body: 'ab' }, { ...stored, id: 3 }]);
  expect(state().notes.map(({ id }) => id)).toEqual([1, 2, 3]);
  expect(requests('/me/notes/')).toEqual([]);
});

test('a new note comes back neither after a save that this page did not see, nor to another person', () => {
  const { dispatch, type, answer, state } = openTab();
  const reload = () => {
    dispatch(AppCoreActions.initialiseApp({ appName: 'demo' }));
    dispatch(AgendaSessionActions.enterPage({ sessionId: 202, moduleId: 2 }));
    return state().detailState?.content.body;
  };
  const close = () => dispatch(Tab.closeForm({ formId: state().lastFormId, sessionId: 202 }));
  dispatch(Tab.createNote({ sessionId: 202 }));
  type('a');
  expect(reload()).toBe('a');
  dispatch(Tab.initialiseComponent());
  answer('/me/notes/', [{ ...NOTE, body: 'a', object_id: 202 }]);
  expect(state().detailState).toBeNull();
  close();
  expect(reload()).toBeUndefined();

  dispatch(Tab.createNote({ sessionId: 202 }));
  type('b');
  // Another browser tab saves it.
  localStorage.removeItem(AUTH_STORAGE_KEYS.newNotes('demo'));
  close();
  expect(reload()).toBeUndefined();

  dispatch(Tab.createNote({ sessionId: 202 }));
  // Another browser tab logs in.
  const auth = { token: 't', refresh_token: 'r', iat: 1, exp: 2 };
  localStorage.setItem(AUTH_STORAGE_KEYS.appUserAuthInfo('demo'), JSON.stringify({ user: { username: 'tom' }, auth }));
  type('c');
  expect(localStorage.getItem(AUTH_STORAGE_KEYS.newNotes('demo'))).toBeNull();
});

test('deleting the open note sends no closing save', () => {
  const { dispatch, type, closeForm, request } = openTab();
  dispatch(Tab.viewNote({ noteId: 1 }));
  type('a');
  dispatch(Tab.deleteSelectedNote());
  closeForm();
  expect(request('/me/notes/').request.method).toBe('DELETE');
});
