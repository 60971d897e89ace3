import { AnalyticsService } from '@core/analytics/analytics.service';
import { AuthenticationApiActions } from '@core/authentication/authentication.actions';
import type { AuthenticatedPerson } from '@core/authentication/authentication.model';
import { NavigationHistoryService } from '@core/navigation-history/navigation-history.service';
import { provideEffects } from '@ngrx/effects';
import { provideState } from '@ngrx/store';
import { setUpStore } from '@testing/store-test-bed';
import { expect, test, vi } from 'vitest';
import { NotePageEffects } from './note-page.effects';
import { attachedTime } from './note-rules';
import type { Note } from './note.model';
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
  const authenticatedPerson = { id: 1, user: 9 } as AuthenticatedPerson;
  store.dispatch(AuthenticationApiActions.refreshAuthenticatedPersonSuccess({ authenticatedPerson }));
  store.dispatch(Page.enterPage({ noteId: 1 }));
  store.answer('/me/notes/', [NOTE]);

  /** Accepts the one open save, and gives what it sent. */
  const accept = () => {
    const patch = store.request('/me/notes/');
    patch.flush(patch.request.body as Note);
    return patch.request.body as Note;
  };
  return { ...store, accept, back, notes: () => store.read(notesSelectors.selectAllNotes) };
}

test('overlapping changes go in turn, each from the latest copy, even past a failed one and a failed reload', () => {
  const { dispatch, accept, answer, refuse, notes, back, toasts } = openNote();
  dispatch(Page.imageUploadSuccess({ noteId: 1, imageUrl: 'b' }));
  dispatch(Page.imageUploadSuccess({ noteId: 1, imageUrl: 'refused' }));
  dispatch(Page.deleteNoteImage({ noteId: 1, imageUrl: 'a' }));
  dispatch(Page.submitNote({ noteId: 1, title: 'New', text: 'Text' }));
  dispatch(Page.submitNote({ noteId: 1, title: 'New', text: 'Text' }));

  answer('/me/notes/', [accept()]);
  refuse('/me/notes/');
  answer('/me/notes/', [accept()]);
  accept();
  refuse('/me/notes/');

  expect(notes()).toEqual([{ ...NOTE, title: 'New', body: 'Text', images: ['b'] }]);
  expect(toasts()).toEqual(expect.arrayContaining(['NOTES_UPLOADED', 'TOAST_WARN_MESSAGE_DEFAULT', 'NOTES_SAVED']));
  expect(back).toHaveBeenCalledOnce();
});

test('a save that outlives its page moves nobody, and the list waits for it', () => {
  const { dispatch, accept, answer, read, back } = openNote();
  dispatch(Page.submitNote({ noteId: 1, title: 'New', text: '' }));
  dispatch(Page.leavePage());
  dispatch(List.enterPage());

  const saved = accept();
  answer('/me/notes/', [saved]);
  answer('/me/notes/', [saved]);
  expect(read(notesSelectors.selectListView)).toMatchObject({ status: 'loaded', notes: [{ title: 'New' }] });
  expect(back).not.toHaveBeenCalled();
});

test('a note that is gone counts as deleted', () => {
  const { dispatch, refuse, notes, toasts } = openNote();
  dispatch(List.deleteNote({ id: 1 }));
  refuse('/me/notes/1/', 404);
  expect([notes(), toasts()]).toEqual([[], []]);
});

test.each([
  [{ start: '2026-03-05T14:30', end: '2026-03-05T15:45' }, 'Mar 05 / 02:30PM - 03:45PM'],
  [{ start: '2026-03-05T14:30' }, ''],
])('the time of %j reads "%s"', (times, text) => {
  expect(attachedTime({ ...NOTE, content_object: { id: 2, ...times } })).toBe(text);
});
