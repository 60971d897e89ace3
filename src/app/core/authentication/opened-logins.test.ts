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
  ['a portal also ends the logins of the events that it has opened', ONE_PORTAL, 'expo', ['demo', 'expo', 'gala']],
  [
    "an event also ends the logins of its portal and of the portal's other events",
    ONE_PORTAL,
    'demo',
    ['demo', 'expo', 'gala'],
  ],
  ['an event that no portal has opened ends no other login', ONE_PORTAL, 'own', ['own']],
  [
    'one of two portals also ends the login of an event that both portals have opened',
    TWO_PORTALS,
    'expo',
    ['demo', 'expo'],
  ],
  [
    'an event also ends the logins of all portals that have opened the event',
    TWO_PORTALS,
    'demo',
    ['demo', 'expo', 'fair'],
  ],
  [
    'a portal keeps the login of an event where the user has also logged in directly',
    OWN_LOGIN_TOO,
    'expo',
    ['expo', 'gala'],
  ],
  [
    'an event where the user has also logged in directly ends the login of its portal, too',
    OWN_LOGIN_TOO,
    'demo',
    ['demo', 'expo', 'gala'],
  ],
  [
    "a portal also ends the logins of a portal that it has opened and of that portal's events",
    PORTAL_IN_PORTAL,
    'expo',
    ['demo', 'expo', 'fair'],
  ],
  [
    'an event also ends the logins of its portal and of the portal above that',
    PORTAL_IN_PORTAL,
    'demo',
    ['demo', 'expo', 'fair'],
  ],
  [
    'a portal ends the login of its event if an earlier version stored both logins',
    EARLIER_VERSION,
    'expo',
    ['demo', 'expo'],
  ],
  [
    'an event ends the login of its portal if an earlier version stored both logins',
    EARLIER_VERSION,
    'demo',
    ['demo', 'expo'],
  ],
  [
    'an event ends no other login if an earlier version stored it without a refresh token',
    EARLIER_VERSION,
    'old',
    ['old'],
  ],
  [
    'a portal without a stored login still ends the login of its event',
    { demo: openedBy('expo') },
    'expo',
    ['demo', 'expo'],
  ],
])('ending the login of %s', (_, logins, event, expected) => {
  expect([...findLoginsToEnd([event], new Map(Object.entries(logins)))].sort()).toEqual(expected);
});
