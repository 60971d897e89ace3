import { AppCoreActions } from '@core/app-core/app-core.actions';
import { AuthenticationActions } from '@core/authentication/authentication.actions';
import type { Action } from '@ngrx/store';
import { beforeEach, expect, it } from 'vitest';
import { CarriedOver } from './carried-over';

const NEXT: Action = { type: 'Next' };
const OPENED = AppCoreActions.initialiseApp({ appName: 'demo' });
const loggedIn = (id: number, eventName = 'demo') => ({ authentication: { eventName, authenticatedPerson: { id } } });
const feed = (drafts: object) => ({ activityFeed: { unsent: { drafts, postLikesInProgress: [] } } });

function startDocument() {
  const words = new CarriedOver();
  const reducer = words.bringBack<object>((state) => state ?? {});
  return Object.assign(words, { arrive: (state: object, action = NEXT) => reducer(state, action) });
}

beforeEach(() => sessionStorage.clear());

it('brings unsent words back to their writer, also where their page is opened later', () => {
  const first = startDocument();
  first.keepMap('questions', new Map([[7, 'Who pays?']]));
  first.carryOver({ ...loggedIn(1), ...feed({ 2: 'Half a thought' }) });

  const second = startDocument();
  const questions = new Map<number, string>();
  second.keepMap('questions', questions);
  expect(second.arrive({})).toEqual({});
  second.arrive(loggedIn(1));
  expect([...questions]).toEqual([[7, 'Who pays?']]);
  second.carryOver(loggedIn(1));

  const third = startDocument();
  expect(third.arrive({ ...loggedIn(1), ...feed({}) })).toMatchObject(feed({ 2: 'Half a thought' }));
  expect(third.arrive({ ...loggedIn(1), ...feed({}) })).toMatchObject(feed({}));
});

it.each([
  ['somebody else', loggedIn(2)],
  ['another event', loggedIn(1, 'tabs')],
])('shows them to nobody else: %s', (_, state) => {
  const first = startDocument();
  first.carryOver({ ...loggedIn(1), ...feed({ 2: 'Half a thought' }) });
  const second = startDocument();
  expect(second.arrive({ ...state, ...feed({}) })).toMatchObject(feed({}));
  expect(second.arrive({ ...loggedIn(1), ...feed({}) })).toMatchObject(feed({}));
});

it('brings them back again after a start that showed no page, and drops them with the login', () => {
  const first = startDocument();
  first.carryOver({ ...loggedIn(1), ...feed({ 2: 'Half a thought' }) });

  // Replaced before the login is known.
  startDocument().carryOver({});
  const third = startDocument();
  const arrival = { ...loggedIn(1), ...feed({}) };
  expect(third.arrive(arrival)).toMatchObject(feed({ 2: 'Half a thought' }));
  third.arrive({}, OPENED);
  expect(third.arrive(arrival)).toMatchObject(feed({ 2: 'Half a thought' }));

  third.arrive({}, OPENED);
  third.arrive({}, AuthenticationActions.logout());
  expect(third.arrive(arrival)).toMatchObject(feed({}));
  expect(startDocument().arrive(arrival)).toMatchObject(feed({}));
});
