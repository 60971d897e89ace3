import { expect, it } from 'vitest';
import { findLoginsToEnd, type OpenedLogin } from './opened-logins';

const openedBy = (...opened_by: string[]): OpenedLogin => ({ opened_by });
const earlier = (refresh_token?: string): OpenedLogin => ({ auth: { refresh_token } });

const ONE_PORTAL = { expo: openedBy('expo'), demo: openedBy('expo'), gala: openedBy('expo'), own: openedBy('own') };
const TWO_PORTALS = { expo: openedBy('expo'), fair: openedBy('fair'), demo: openedBy('expo', 'fair') };
const OWN_LOGIN_TOO = { expo: openedBy('expo'), demo: openedBy('demo', 'expo'), gala: openedBy('expo') };
const PORTAL_IN_PORTAL = { expo: openedBy('expo'), fair: openedBy('expo'), demo: openedBy('fair') };
const EARLIER_VERSION = { expo: earlier('a'), demo: earlier('a'), own: earlier('b'), old: earlier(), older: earlier() };

it.each<[string, Record<string, OpenedLogin>, string, string[]]>([
  ['the portal closes its events', ONE_PORTAL, 'expo', ['demo', 'expo', 'gala']],
  ['an event closes its portal, and the other events', ONE_PORTAL, 'demo', ['demo', 'expo', 'gala']],
  ['an event with a login of its own stands alone', ONE_PORTAL, 'own', ['own']],
  ['an event that two portals have opened ends with one', TWO_PORTALS, 'expo', ['demo', 'expo']],
  ['an event ends all portals that have opened it', TWO_PORTALS, 'demo', ['demo', 'expo', 'fair']],
  ['a login of its own outlives the portal', OWN_LOGIN_TOO, 'expo', ['expo', 'gala']],
  ['a login of its own ends the portal that led there', OWN_LOGIN_TOO, 'demo', ['demo', 'expo', 'gala']],
  ['a portal within a portal, from the top', PORTAL_IN_PORTAL, 'expo', ['demo', 'expo', 'fair']],
  ['a portal within a portal, from below', PORTAL_IN_PORTAL, 'demo', ['demo', 'expo', 'fair']],
  ["an earlier version's portal", EARLIER_VERSION, 'expo', ['demo', 'expo']],
  ["an earlier version's event", EARLIER_VERSION, 'demo', ['demo', 'expo']],
  ["an earlier version's login that names no other", EARLIER_VERSION, 'old', ['old']],
  ['an event without a login, whose portal is gone', { demo: openedBy('expo') }, 'expo', ['demo', 'expo']],
])('%s', (_, logins, event, expected) => {
  expect([...findLoginsToEnd([event], new Map(Object.entries(logins)))].sort()).toEqual(expected);
});
