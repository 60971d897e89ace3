import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { AuthenticationApiActions } from '@core/authentication/authentication.actions';
import type { AuthenticatedPerson } from '@core/authentication/authentication.model';
import { NavigationHistoryService } from '@core/navigation/history/navigation-history.service';
import { AnalyticsService } from '@core/tracking/analytics/analytics.service';
import { provideEffects } from '@ngrx/effects';
import { provideState } from '@ngrx/store';
import { setUpStore } from '@testing/store-test-bed';
import { beforeEach, expect, test, vi } from 'vitest';
import { injectNoteForm } from '../ui/note-fields/inject-note-form';
import { noteContentOf, injectNoteDrafts } from './note-drafts';
import { NotePageEffects } from './note-page.effects';
import { sessionTimeText } from './note-rules';
import type { Note, NoteContent } from './note.model';
import { NotesListPageEffects } from './notes-list-page.effects';
import { NotePageActions as Page, NotesListPageActions as List } from './notes.actions';
import { notesFeature } from './notes.reducer';
import { notesSelectors } from './notes.selectors';

const NOTE: Note = { id: 1, title: 'Old', body: '', images: ['a'], app: 'demo', user: 9, created: '2026-06-10' };

function openNote() {
  const back = vi.fn();
  const store = setUpStore(
    provideState(notesFeature),
    provideEffects(NotePageEffects, NotesListPageEffects),
    { provide: NavigationHistoryService, useValue: { back } },
    { provide: AnalyticsService, useValue: { viewPage: () => undefined } },
  );
  const stored = { ...NOTE };
  const authenticatedPerson = { id: 1, user: 9 } as AuthenticatedPerson;
  store.dispatch(AuthenticationApiActions.refreshAuthenticatedPersonSuccess({ authenticatedPerson }));
  store.dispatch(Page.enterPage({ noteId: 1 }));
  store.respond('/me/notes/', [{ ...stored }]);
  const drafts = TestBed.runInInjectionContext(injectNoteDrafts);

  /** Responds to the pending change as the server does, and returns the request's body. */
  const storeChange = () => {
    store.respond('/me/notes/', [{ ...stored }]);
    const patch = store.request('/me/notes/1/');
    Object.assign(stored, patch.request.body);
    patch.flush({ ...stored });
    return patch.request.body as Partial<Note>;
  };
  const save = (changed: Partial<NoteContent>) => {
    drafts.set(1, { ...noteContentOf(NOTE), ...changed }, noteContentOf(NOTE));
    store.dispatch(Page.submitNote({ noteId: 1 }));
  };
  return { ...store, storeChange, back, save, stored, notes: () => store.read(notesSelectors.selectAllNotes) };
}

beforeEach(() => sessionStorage.clear());

test('changes are sent one by one, even after a failure, and keep changes from another device', () => {
  const { dispatch, storeChange, respond, respondWithError, notes, save, stored, back, toasts } = openNote();
  stored.title = 'New';
  dispatch(Page.imageUploadSuccess({ noteId: 1, imageUrl: 'b' }));
  dispatch(Page.imageUploadSuccess({ noteId: 1, imageUrl: 'refused' }));
  dispatch(Page.deleteNoteImage({ noteId: 1, imageUrl: 'a' }));
  save({ body: 'Text' });

  expect(storeChange()).toEqual({ ...NOTE, title: 'New', images: ['a', 'b'] });
  respond('/me/notes/', [{ ...stored }]);
  respondWithError('/me/notes/1/');
  expect(storeChange()).toMatchObject({ images: ['b'] });
  expect(storeChange()).toMatchObject({ title: 'New', body: 'Text', images: ['b'] });

  expect(notes()).toEqual([{ ...NOTE, title: 'New', body: 'Text', images: ['b'] }]);
  expect(toasts()).toEqual(expect.arrayContaining(['NOTES_UPLOADED', 'TOAST_WARN_MESSAGE_DEFAULT', 'NOTES_SAVED']));
  expect(back).toHaveBeenCalledOnce();
});

test('a save that ends after its page has closed does not navigate, and the list waits for it', () => {
  const { dispatch, storeChange, respond, read, save, stored, back } = openNote();
  save({ title: 'New' });
  dispatch(Page.leavePage());
  dispatch(List.enterPage());

  storeChange();
  respond('/me/notes/', [{ ...stored }]);
  expect(read(notesSelectors.selectListView)).toMatchObject({ status: 'loaded', notes: [{ title: 'New' }] });
  expect(back).not.toHaveBeenCalled();
});

test('typing while changes from another device arrive keeps both texts', async () => {
  setUpStore();
  const drafts = TestBed.runInInjectionContext(injectNoteDrafts);
  const stored = signal(noteContentOf(NOTE));
  const { form } = TestBed.runInInjectionContext(() => injectNoteForm(() => 1, stored));
  TestBed.tick();
  const { title, body } = form.controls;
  expect(title.value).toBe('Old');
  body.setValue('Mine ');
  drafts.rebase(1, { ...stored(), title: 'New', body: 'Theirs' });
  await expect.poll(() => body.value).toBe('Theirs\n\nMine ');
  title.setValue(`${title.value}!`);
  expect(drafts.get(1)).toMatchObject({ title: 'New!', body: 'Theirs\n\nMine ' });

  // The server trims the space at the end.
  const sent = { ...stored(), ...form.getRawValue() };
  stored.set({ ...sent, body: 'Theirs\n\nMine' });
  drafts.onSaved(1, sent, stored());
  TestBed.tick();
  expect([drafts.get(1), body.value]).toEqual([undefined, 'Theirs\n\nMine ']);
});

test('deleting a note that no longer exists succeeds', () => {
  const { dispatch, respondWithError, notes, toasts } = openNote();
  dispatch(List.deleteNote({ id: 1 }));
  respondWithError('/me/notes/1/', 404);
  expect([notes(), toasts()]).toEqual([[], []]);
});

test.each([
  [{ start: '2026-03-05T14:30', end: '2026-03-05T15:45' }, 'Mar 05 / 02:30PM - 03:45PM'],
  [{ start: '2026-03-05T14:30' }, ''],
])('formats the time of %j as "%s"', (times, text) => {
  expect(sessionTimeText({ ...NOTE, content_object: { id: 2, ...times } })).toBe(text);
});
