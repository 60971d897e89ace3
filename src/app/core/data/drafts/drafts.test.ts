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

function loadApp() {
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
    rejectLogin: () => {
      TestBed.inject(StorageService).setStorageItem(AUTH_STORAGE_KEYS.loginRejected('demo'), true);
      dispatch(AuthInterceptorActions.refreshTokenFailure({ error: null }));
    },
    logOut: () => {
      TestBed.inject(StorageService).removeFromStorage(AUTH_STORAGE_KEYS.loginRejected('demo'));
      dispatch(AuthenticationActions.logout());
    },
    navigate: () => dispatch({ type: routerNavigatedAction.type }),
    open: (appName: string) => dispatch(AppCoreActions.initialiseApp({ appName })),
    posts: TestBed.runInInjectionContext(() => injectDrafts<string>('posts')),
    notes: TestBed.runInInjectionContext(() => injectDrafts<NoteLike>('notes')),
    choices: TestBed.runInInjectionContext(() => injectDrafts<number[]>('choices')),
    chats: TestBed.runInInjectionContext(() => injectMessageDrafts('chats')),
  };
}

type Tab = ReturnType<typeof loadApp>;

/** Delivers a message that the server rejects, so that its text returns to the field. */
function rejectMessage(chats: Tab['chats'], chat: number, id = ''): void {
  const rejection$ = throwError(() => new HttpErrorResponse({ status: 400 }));
  chats.deliver(chat, { id, text: '', after: 0 }, rejection$, of(undefined)).subscribe({ error: () => 0 });
}

/** Waits only for pending microtasks, because the next key press can come before any timer or frame fires. */
const nextKey = () => Promise.resolve();

beforeEach(() => {
  sessionStorage.clear();
  localStorage.clear();
});

describe('a draft, after a reload and further steps,', () => {
  const as = (id?: number) => (tab: Tab) => tab.logIn(id);
  const forget = (tab: Tab) => {
    tab.rejectLogin();
    tab.navigate();
  };
  const logOut = (tab: Tab) => tab.logOut();
  const open = (appName: string) => (tab: Tab) => tab.open(appName);
  const visitor = undefined;

  it.each<[string, number | undefined, ((tab: Tab) => void)[], string | undefined]>([
    ['is kept for the same person', MAYA, [as(MAYA)], 'Half'],
    ['is removed when another person logs in', MAYA, [as(TOM)], undefined],
    ['stays removed when the first person logs in again', MAYA, [as(TOM), as(MAYA)], undefined],
    ['is hidden once the server has rejected the login', MAYA, [as(MAYA), forget], undefined],
    ['returns when the same person logs in after a rejected login', MAYA, [forget, as(visitor), as(MAYA)], 'Half'],
    ['is removed by a logout', MAYA, [as(MAYA), logOut, as(MAYA)], undefined],
    ['is removed by a logout in another tab', MAYA, [as(visitor), as(MAYA)], undefined],
    ['is hidden in another event', MAYA, [open('other'), as(MAYA)], undefined],
    ['returns when its event opens again', MAYA, [open('other'), open('demo'), as(MAYA)], 'Half'],
    ['is kept for a visitor', visitor, [as(visitor)], 'Half'],
    ['of a visitor passes to the person who logs in', visitor, [as(visitor), as(TOM)], 'Half'],
  ])('%s', (_, writer, steps, kept) => {
    const first = loadApp();
    first.logIn(writer);
    first.posts.set(7, 'Half', '');
    const second = loadApp();
    for (const step of steps) step(second);
    expect(second.posts.get(7)).toBe(kept);
  });
});

it.each([
  [MAYA, 'Half a word'],
  [TOM, undefined],
])('a page that stays open after a rejected login keeps its draft only for the same person: %s', (next, kept) => {
  const tab = loadApp();
  tab.logIn(MAYA);
  tab.posts.set(7, 'Half', '');
  tab.rejectLogin();
  expect(tab.posts.get(7)).toBe('Half');
  tab.posts.set(7, 'Half a word', '');
  tab.navigate();
  tab.logIn(next);
  expect(tab.posts.get(7)).toBe(kept);
  tab.posts.delete(7);
  expect(tab.posts.get(7)).toBeUndefined();
});

it('on login, text typed as a visitor is added to the earlier draft, and a choice replaces the earlier one', () => {
  const { logIn, rejectLogin, navigate, posts, choices, chats } = loadApp();
  const read = () => [posts.get(7), choices.get(7), chats.textOf(7)];
  const enter = (text: string, choice: number) => {
    posts.set(7, text);
    choices.set(7, [choice]);
    chats.setText(7, text);
  };
  logIn(MAYA);
  enter('One', 1);
  chats.startSending(7).forEach(({ id }) => rejectMessage(chats, 7, id));
  for (const [text, choice] of [
    ['Two', 2],
    ['Three', 3],
  ] as const) {
    rejectLogin();
    navigate();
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

describe('a draft of a stored record', () => {
  const stored = { title: 'Trams', body: 'One', size: 1, tags: ['a', 'b'] };

  it.each([
    ['keeps the changes made here', { body: 'Mine' }, {}, { body: 'Mine' }, 0],
    [
      'adopts changes made elsewhere to other fields',
      { body: 'Mine' },
      { title: 'Buses' },
      { title: 'Buses', body: 'Mine' },
      0,
    ],
    [
      'keeps both texts if both were changed, and shows a toast',
      { body: 'Mine' },
      { body: 'Theirs' },
      { body: 'Theirs\n\nMine' },
      1,
    ],
    ['adopts lines added elsewhere', { body: 'One!' }, { body: 'One\nTheirs' }, { body: 'One!\nTheirs' }, 0],
    [
      'restores a text deleted here but changed elsewhere, and shows a toast',
      { body: '' },
      { body: 'Theirs' },
      { body: 'Theirs' },
      1,
    ],
    [
      'does not duplicate a text that was sent without a response',
      { body: 'Mine, and more' },
      { body: 'Mine' },
      { body: 'Mine, and more' },
      0,
    ],
    [
      'does not duplicate a text that was also saved elsewhere',
      { body: 'Mine' },
      { body: 'Mine' },
      { body: 'Mine' },
      0,
    ],
    [
      'merges a list whose items were changed here and elsewhere',
      { tags: ['b', 'c'] },
      { tags: ['a', 'b', 'd'] },
      { tags: ['b', 'd', 'c'] },
      0,
    ],
    [
      'keeps the number chosen here if it was changed elsewhere, and shows a toast',
      { size: 2 },
      { size: 3 },
      { size: 2 },
      1,
    ],
  ])('%s', (_, typed, changedElsewhere, content, toastCount) => {
    const { notes, toasts } = loadApp();
    notes.set(1, { ...stored, ...typed }, stored);
    const record = { ...stored, ...changedElsewhere };
    notes.rebase(1, record);
    expect([notes.get(1) ?? record, toasts().length]).toEqual([{ ...stored, ...content }, toastCount]);
  });

  it('shows the changes of another device before the next key press', async () => {
    const { notes } = loadApp();
    notes.set(1, { ...stored, body: 'Mine' }, stored);
    const shown: (string | undefined)[] = [];
    TestBed.runInInjectionContext(() => effect(() => void shown.push(notes.get(1)?.title)));
    TestBed.tick();
    notes.rebase(1, { ...stored, title: 'Buses' });
    await nextKey();
    expect(shown).toEqual(['Trams', 'Buses']);
  });

  it("does not report a text sent from here as another device's change, even if the response was lost", () => {
    const { notes, toasts } = loadApp();
    const type = (body: string) => notes.set(1, { ...(notes.get(1) ?? stored), body }, stored);
    const save = (response$: Observable<NoteLike>, current = stored) => {
      const sent = vi.fn(() => response$);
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

    // The server has rejected "second talk". If the stored note now contains these words, another device must have
    // typed them.
    notes.rebase(1, { ...stored, body: 'Cargo bikes, second talk, elsewhere' });
    expect(notes.get(1)?.body).toContain('elsewhere');
    expect(toasts()).toEqual(['DRAFT_CHANGED_ELSEWHERE']);
  });

  it('does not duplicate a text that was sent without a response and then extended by another device', () => {
    const { notes, toasts } = loadApp();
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

  it('stays visible until a resend gets its response, even if the server had the text already', () => {
    const { notes } = loadApp();
    const mine = { ...stored, body: 'Mine' };
    notes.set(1, mine, stored);
    const response = new Subject<NoteLike>();
    notes.save(1, { read: () => of(mine), contentOf: (note) => note, send: () => response }).subscribe();
    expect(notes.get(1)).toEqual(mine);
    response.next(mine);
    expect(notes.get(1)).toBeUndefined();
  });

  it('is saved over the visible record if the server rejects the read', () => {
    const { notes } = loadApp();
    notes.set(1, { ...stored, body: 'Mine' }, stored);
    const read = () => throwError(() => new HttpErrorResponse({ status: 403 }));
    const saved = vi.fn();
    notes.save(1, { read, fallback: stored, contentOf: (note) => note, send: (note) => of(note) }).subscribe(saved);
    expect(saved).toHaveBeenCalledWith({ ...stored, body: 'Mine' });
    expect(notes.get(1)).toBeUndefined();
  });

  it('is removed by a save of the same text, and rebased by a save of an earlier text', () => {
    const { notes, toasts } = loadApp();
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

describe('messages sent one after the other', () => {
  it('return to an open field in order if they fail, before newer text', async () => {
    const { chats } = loadApp();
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
    rejectMessage(chats, 3, one);
    await nextKey();
    field.setValue(`${field.value} and more`);
    chats.onStored(3, two);
    rejectMessage(chats, 3, three);
    await nextKey();
    expect(field.value).toBe('One\nThree\nFour and more');

    field.setValue('All new');
    await nextKey();
    expect([field.value, chats.failedMessages(3)]).toEqual(['All new', []]);
  });

  it('are removed from an open field once the server returns them, while newer text stays', async () => {
    const { chats } = loadApp();
    const field = new FormControl('', { nonNullable: true });
    TestBed.runInInjectionContext(() => chats.bindControl(field, signal(3)));
    field.setValue('One');
    chats.startSending(3).forEach(({ id }) => rejectMessage(chats, 3, id));
    await nextKey();
    for (const text of ['One\n', 'One\nTwo']) {
      field.setValue(text);
      TestBed.tick();
      expect(field.value).toBe(text);
    }
    // Waits for a timer, because right after a render, Angular runs the next one in a microtask anyway. After the
    // timer, only `removeStored` can cause such an early render.
    await new Promise((resolve) => setTimeout(resolve));
    chats.removeStored(3, [{ id: 1, text: 'One' }]);
    await nextKey();
    expect(field.value).toBe('Two');
  });

  it('are removed from the field once the server returns them, even if a later message was stored first', () => {
    const { chats } = loadApp();
    const [one = '', two = ''] = ['One', 'Two'].map((text) => {
      chats.setText(3, text);
      return chats.startSending(3)[0]?.id;
    });
    rejectMessage(chats, 3, one);
    chats.onStored(3, two, 8);
    expect(chats.textOf(3)).toBe('One');
    chats.removeStored(3, [{ id: 7, text: 'One' }]);
    expect(chats.textOf(3)).toBe('');
  });

  it('return to the field if the app was reloaded before the response, until the server returns them', async () => {
    const first = loadApp();
    // With a trailing space, which phones add after an autocompleted word.
    first.chats.setText(3, 'One ');
    first.chats.startSending(3);
    first.chats.setText(3, 'Half');
    expect(first.chats.textOf(3)).toBe('Half');
    await nextKey();
    const second = loadApp();
    expect(second.chats.textOf(3)).toBe('One \nHalf');
    second.chats.removeStored(3, [{ id: 1, text: 'One' }]);
    expect(second.chats.textOf(3)).toBe('Half');
  });
});
