import { AppCoreActions } from '@core/app-core/app-core.actions';
import { AuthenticationActions } from '@core/authentication/authentication.actions';
import type { Action } from '@ngrx/store';
import { beforeEach, expect, it } from 'vitest';
import { CarriedOver } from './carried-over';

const OPENED = AppCoreActions.initialiseApp({ appName: 'demo' });
const loggedIn = (id: number, eventName = 'demo') => ({ authentication: { eventName, authenticatedPerson: { id } } });

function startDocument() {
  const words = new CarriedOver();
  const reducer = words.bringBack<object>((state) => state ?? {});
  const open = (name: string) => {
    const map = new Map<number, string>();
    words.keepMap(name, map);
    return map;
  };
  return Object.assign(words, {
    open,
    arrive: (state: object, action: Action = { type: 'Next' }) => reducer(state, action),
  });
}

function leaveNote() {
  const document = startDocument();
  document.open('notes').set(7, 'Half a thought');
  document.carryOver(loggedIn(1));
}

beforeEach(() => sessionStorage.clear());

it('brings unsent words back to their writer, also where their page is opened later', () => {
  leaveNote();
  const second = startDocument();
  const notes = second.open('notes');
  second.arrive({});
  expect([...notes]).toEqual([]);
  second.arrive(loggedIn(1));
  expect([...notes]).toEqual([[7, 'Half a thought']]);
  second.carryOver(loggedIn(1));

  const third = startDocument();
  third.arrive(loggedIn(1));
  expect([...third.open('notes')]).toEqual([[7, 'Half a thought']]);
});

it.each([
  ['somebody else', loggedIn(2)],
  ['another event', loggedIn(1, 'tabs')],
])('shows them to nobody else: %s', (_, state) => {
  leaveNote();
  const second = startDocument();
  second.arrive(state);
  second.arrive(loggedIn(1));
  expect([...second.open('notes')]).toEqual([]);
});

it('brings them back again after a start that showed no page, and drops them with the login', () => {
  leaveNote();
  // Replaced before the login is known.
  startDocument().carryOver({});
  const third = startDocument();
  third.arrive({}, OPENED);
  third.arrive({}, AuthenticationActions.logout());
  third.arrive(loggedIn(1));
  expect([...third.open('notes')]).toEqual([]);
  expect(sessionStorage).toHaveLength(0);
});
