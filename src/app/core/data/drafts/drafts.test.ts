import { HttpErrorResponse } from '@angular/common/http';
import { effect, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { FormControl } from '@angular/forms';
import { AppCoreActions } from '@core/app/app-core.actions';
import { AuthInterceptorActions } from '@core/authentication/auth-interceptor.actions';
import { AuthenticationActions, AuthenticationApiActions } from '@core/authentication/authentication.actions';
import type { AuthenticatedPerson } from '@core/authentication/authentication.model';
import { AUTH_STORAGE_KEYS } from '@core/device/storage/auth-storage-keys';
import { StorageService } from '@core/device/storage/storage.service';
import { routerNavigatedAction } from '@ngrx/router-store';
import { setUpStore } from '@testing/store-test-bed';
import { of, Subject, throwError, type Observable } from 'rxjs';
import { beforeEach, describe, expect, it, vi } from 'vitest';
import { DraftStore } from './draft-store.service';
import { injectDrafts } from './drafts';
import { injectMessageDrafts } from './message-drafts';

const MAYA = 1;
const TOM = 2;

interface NoteLike {
  title: string;
  body: string;
  size: number;
  tags: string[];
}

function startDocument() {
  TestBed.resetTestingModule();
  const { dispatch, toasts } = setUpStore();
  TestBed.inject(DraftStore);
  const logIn = (id?: number) => {
    const authenticatedPerson = id ? ({ id } as AuthenticatedPerson) : undefined;
    dispatch(AuthenticationApiActions.initialiseAuthenticationSuccess({ authenticatedPerson }));
  };
  return {
    toasts,
    logIn,
    refuse: () => {
      TestBed.inject(StorageService).setStorageItem(AUTH_STORAGE_KEYS.loginRejected('demo'), true);
      dispatch(AuthInterceptorActions.refreshTokenFailure({ error: null }));
    },
    logOut: () => {
      TestBed.inject(StorageService).removeFromStorage(AUTH_STORAGE_KEYS.loginRejected('demo'));
      dispatch(AuthenticationActions.logout());
    },
    turnPage: () => dispatch({ type: routerNavigatedAction.type }),
    open: (appName: string) => dispatch(AppCoreActions.initialiseApp({ appName })),
    posts: TestBed.runInInjectionContext(() => injectDrafts<string>('posts')),
    notes: TestBed.runInInjectionContext(() => injectDrafts<NoteLike>('notes')),
    choices: TestBed.runInInjectionContext(() => injectDrafts<number[]>('choices')),
    chats: TestBed.runInInjectionContext(() => injectMessageDrafts('chats')),
  };
}

type Tab = ReturnType<typeof startDocument>;

/** The server refuses a message, so it is in its field again. */
function giveBack(chats: Tab['chats'], chat: number, id = ''): void {
  const refusal$ = throwError(() => new HttpErrorResponse({ status: 400 }));
  chats.deliver(chat, { id, text: '', after: 0 }, refusal$, of(undefined)).subscribe({ error: () => 0 });
}

/** A key may follow as soon as the scripts have had their turn, before any timer or frame. */
const nextKey = () => Promise.resolve();

beforeEach(() => {
  sessionStorage.clear();
  localStorage.clear();
});

describe('whose drafts are whose', () => {
  const as = (id?: number) => (tab: Tab) => tab.logIn(id);
  const forget = (tab: Tab) => {
    tab.refuse();
    tab.turnPage();
  };
  const logOut = (tab: Tab) => tab.logOut();
  const open = (appName: string) => (tab: Tab) => tab.open(appName);
  const visitor = undefined;

  it.each<[string, number | undefined, ((tab: Tab) => void)[], string | undefined]>([
    ['are there in the next document', MAYA, [as(MAYA)], 'Half'],
    ['are gone for the next person', MAYA, [as(TOM)], undefined],
    ['are gone for good by then', MAYA, [as(TOM), as(MAYA)], undefined],
    ['are hidden once the server has forgotten the login', MAYA, [as(MAYA), forget], undefined],
    ['wait for whoever logs in again', MAYA, [forget, as(visitor), as(MAYA)], 'Half'],
    ['do not outlive a logout', MAYA, [as(MAYA), logOut, as(MAYA)], undefined],
    ['do not outlive a logout in another tab', MAYA, [as(visitor), as(MAYA)], undefined],
    ['stay with their event', MAYA, [open('other'), as(MAYA)], undefined],
    ['are there when their event opens again', MAYA, [open('other'), open('demo'), as(MAYA)], 'Half'],
    ['are there for the next visit', visitor, [as(visitor)], 'Half'],
    ['go along when a visitor logs in', visitor, [as(visitor), as(TOM)], 'Half'],
  ])('they %s', (_, writer, steps, kept) => {
    const first = startDocument();
    first.logIn(writer);
    first.posts.set(7, 'Half', '');
    const second = startDocument();
    for (const step of steps) step(second);
    expect(second.posts.get(7)).toBe(kept);
  });
});

it.each([
  [MAYA, 'Half a word'],
  [TOM, undefined],
])(
  'a page that outlives its login keeps its words, and what is added to them, for their writer alone: %s',
  (next, kept) => {
    const tab = startDocument();
    tab.logIn(MAYA);
    tab.posts.set(7, 'Half', '');
    tab.refuse();
    expect(tab.posts.get(7)).toBe('Half');
    tab.posts.set(7, 'Half a word', '');
    tab.turnPage();
    tab.logIn(next);
    expect(tab.posts.get(7)).toBe(kept);
    tab.posts.delete(7);
    expect(tab.posts.get(7)).toBeUndefined();
  },
);

it('what a visitor types before logging in again joins their earlier words, and replaces an earlier choice', () => {
  const { logIn, refuse, turnPage, posts, choices, chats } = startDocument();
  const read = () => [posts.get(7), choices.get(7), chats.textOf(7)];
  const enter = (text: string, choice: number) => {
    posts.set(7, text);
    choices.set(7, [choice]);
    chats.setText(7, text);
  };
  logIn(MAYA);
  enter('One', 1);
  chats.startSending(7).forEach(({ id }) => giveBack(chats, 7, id));
  for (const [text, choice] of [
    ['Two', 2],
    ['Three', 3],
  ] as const) {
    refuse();
    turnPage();
    expect(read()).toEqual([undefined, undefined, '']);
    enter(text, choice);
    logIn(MAYA);
  }
  expect(read()).toEqual(['One\n\nTwo\n\nThree', [3], 'One\nTwo\n\nThree']);

  posts.delete(7);
  choices.delete(7);
  chats.startSending(7).forEach(({ id }) => chats.onStored(7, id));
  expect(read()).toEqual([undefined, undefined, '']);
});

describe('a draft of something stored', () => {
  const stored = { title: 'Trams', body: 'One', size: 1, tags: ['a', 'b'] };

  it.each([
    ['keeps its own changes', { body: 'Mine' }, {}, { body: 'Mine' }, 0],
    [
      'takes what was changed elsewhere in the other fields',
      { body: 'Mine' },
      { title: 'Buses' },
      { title: 'Buses', body: 'Mine' },
      0,
    ],
    ['loses neither of two texts', { body: 'Mine' }, { body: 'Theirs' }, { body: 'Theirs\n\nMine' }, 1],
    ['takes lines that were added elsewhere', { body: 'One!' }, { body: 'One\nTheirs' }, { body: 'One!\nTheirs' }, 0],
    ['says so if what was deleted here is back', { body: '' }, { body: 'Theirs' }, { body: 'Theirs' }, 1],
    [
      'does not double what was sent without an answer',
      { body: 'Mine, and more' },
      { body: 'Mine' },
      { body: 'Mine, and more' },
      0,
    ],
    ['does not double what was saved elsewhere', { body: 'Mine' }, { body: 'Mine' }, { body: 'Mine' }, 0],
    [
      'adds and removes in a list that others change too',
      { tags: ['b', 'c'] },
      { tags: ['a', 'b', 'd'] },
      { tags: ['b', 'd', 'c'] },
      0,
    ],
    ['prefers its own choice where both cannot stand', { size: 2 }, { size: 3 }, { size: 2 }, 1],
  ])('%s', (_, typed, changedElsewhere, content, told) => {
    const { notes, toasts } = startDocument();
    notes.set(1, { ...stored, ...typed }, stored);
    const record = { ...stored, ...changedElsewhere };
    notes.rebase(1, record);
    expect([notes.get(1) ?? record, toasts().length]).toEqual([{ ...stored, ...content }, told]);
  });

  it('shows what another device has changed before the next key', async () => {
    const { notes } = startDocument();
    notes.set(1, { ...stored, body: 'Mine' }, stored);
    const shown: (string | undefined)[] = [];
    TestBed.runInInjectionContext(() => effect(() => void shown.push(notes.get(1)?.title)));
    TestBed.tick();
    notes.rebase(1, { ...stored, title: 'Buses' });
    await nextKey();
    expect(shown).toEqual(['Trams', 'Buses']);
  });

  it("takes what was sent from here for nobody else's change, also if the answer was lost", () => {
    const { notes, toasts } = startDocument();
    const type = (body: string) => notes.set(1, { ...(notes.get(1) ?? stored), body }, stored);
    const save = (answer$: Observable<NoteLike>, current = stored) => {
      const sent = vi.fn(() => answer$);
      notes.save(1, { read: () => of(current), contentOf: (note) => note, send: sent }).subscribe({ error: () => 0 });
      return sent;
    };
    const fail = (status: number) => throwError(() => new HttpErrorResponse({ status }));
    type('Cargo bikes, first talk');
    save(fail(502));
    type('Cargo bikes, second talk');
    const arrived = { ...stored, body: 'Cargo bikes, first talk' };
    const sent = save(fail(400), arrived);
    expect(sent).toHaveBeenCalledWith({ ...stored, body: 'Cargo bikes, second talk' }, arrived);

    // That was refused, so the same words are another device's now.
    notes.rebase(1, { ...stored, body: 'Cargo bikes, second talk, elsewhere' });
    expect(notes.get(1)?.body).toContain('elsewhere');
    expect(toasts()).toEqual(['DRAFT_CHANGED_ELSEWHERE']);
  });

  it('does not double what was sent without an answer and written on by another device', () => {
    const { notes, toasts } = startDocument();
    for (const [id, typed, merged] of [
      [1, 'One, two', undefined],
      [2, 'Zero\nOne, two', 'Zero\nOne, two\nThree'],
    ] as const) {
      notes.set(id, { ...stored, body: 'One, two' }, stored);
      notes.onSend(id, { ...stored, body: 'One, two' });
      notes.set(id, { ...stored, body: typed });
      notes.rebase(id, { ...stored, title: 'Buses', body: 'One, two\nThree' });
      expect(notes.get(id)?.body).toBe(merged);
    }
    expect(toasts()).toEqual([]);
  });

  it('stays on show while it is sent once more, also if the server had it already', () => {
    const { notes } = startDocument();
    const mine = { ...stored, body: 'Mine' };
    notes.set(1, mine, stored);
    const answer = new Subject<NoteLike>();
    notes.save(1, { read: () => of(mine), contentOf: (note) => note, send: () => answer }).subscribe();
    expect(notes.get(1)).toEqual(mine);
    answer.next(mine);
    expect(notes.get(1)).toBeUndefined();
  });

  it('is saved over what is on show if the server lets nobody read the record', () => {
    const { notes } = startDocument();
    notes.set(1, { ...stored, body: 'Mine' }, stored);
    const read = () => throwError(() => new HttpErrorResponse({ status: 403 }));
    const saved = vi.fn();
    notes.save(1, { read, held: stored, contentOf: (note) => note, send: (note) => of(note) }).subscribe(saved);
    expect(saved).toHaveBeenCalledWith({ ...stored, body: 'Mine' });
    expect(notes.get(1)).toBeUndefined();
  });

  it('is emptied by a save of the same text, but not of an earlier one, on which it is then based', () => {
    const { notes, toasts } = startDocument();
    notes.set(1, { ...stored, body: 'Mine' }, stored);
    notes.set(1, { ...stored, body: 'Mine, and more' }, stored);
    notes.onSaved(1, { ...stored, body: 'Mine' });
    expect(notes.rebase(1, { ...stored, body: 'Mine' }).body).toBe('Mine, and more');
    expect(toasts()).toEqual([]);
    notes.onSaved(1, { ...stored, body: 'Mine, and more' }, stored);
    expect(notes.get(1)).toBeUndefined();
    notes.set(1, { ...stored, body: 'Mine' }, stored);
    notes.set(1, stored, stored);
    expect(notes.get(1)).toBeUndefined();
  });
});

describe('texts that are sent one after the other', () => {
  it('come back in their order, before what has been typed since, also into an open field', async () => {
    const { chats } = startDocument();
    const field = new FormControl('', { nonNullable: true });
    TestBed.runInInjectionContext(() => chats.bindControl(field, signal(3)));
    const sent = ['One', 'Two', 'Three'].map((text) => {
      field.setValue(text);
      return chats.startSending(3)[0]?.id;
    });
    await nextKey();
    expect(field.value).toBe('');

    field.setValue('Four');
    const [one, two = '', three] = sent;
    giveBack(chats, 3, one);
    await nextKey();
    field.setValue(`${field.value} and more`);
    chats.onStored(3, two);
    giveBack(chats, 3, three);
    await nextKey();
    expect(field.value).toBe('One\nThree\nFour and more');

    field.setValue('All new');
    await nextKey();
    expect([field.value, chats.returnedToField(3)]).toEqual(['All new', []]);
  });

  it('leave an open field before the next key once the server shows them, but not a line begun after them', async () => {
    const { chats } = startDocument();
    const field = new FormControl('', { nonNullable: true });
    TestBed.runInInjectionContext(() => chats.bindControl(field, signal(3)));
    field.setValue('One');
    chats.startSending(3).forEach(({ id }) => giveBack(chats, 3, id));
    await nextKey();
    for (const text of ['One\n', 'One\nTwo']) {
      field.setValue(text);
      TestBed.tick();
      expect(field.value).toBe(text);
    }
    // For a moment after each time that it has shown something, the app is quick by itself.
    await new Promise((resolve) => setTimeout(resolve));
    chats.removeStored(3, [{ id: 1, text: 'One' }]);
    await nextKey();
    expect(field.value).toBe('Two');
  });

  it('leave the field once the server shows them, also if it has taken a later one since', () => {
    const { chats } = startDocument();
    const [one = '', two = ''] = ['One', 'Two'].map((text) => {
      chats.setText(3, text);
      return chats.startSending(3)[0]?.id;
    });
    giveBack(chats, 3, one);
    chats.onStored(3, two, 8);
    expect(chats.textOf(3)).toBe('One');
    chats.removeStored(3, [{ id: 7, text: 'One' }]);
    expect(chats.textOf(3)).toBe('');
  });

  it('come back if their document has gone before the answer, until the server shows its copy', async () => {
    const first = startDocument();
    // Phones leave a space after a word that they have completed.
    first.chats.setText(3, 'One ');
    first.chats.startSending(3);
    first.chats.setText(3, 'Half');
    expect(first.chats.textOf(3)).toBe('Half');
    await nextKey();
    const second = startDocument();
    expect(second.chats.textOf(3)).toBe('One \nHalf');
    second.chats.removeStored(3, [{ id: 1, text: 'One' }]);
    expect(second.chats.textOf(3)).toBe('Half');
  });
});
