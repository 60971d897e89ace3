import { LOGIN_ENDED } from '@core/authentication/login-ended';
import type { ActionReducer } from '@ngrx/store';

/** The slices that outlive a login, each with the reason. All others are emptied when it ends. */
export const OUTLIVES_LOGIN = {
  appCore: 'the event that stays open, and its settings',
  authentication: 'the login itself: it keeps what belongs to the device',
  banner: "the event's message, and the consent given on this device",
  globalSettings: "the event's rules for meetings",
  login: 'the page on which the next login is made',
  navigation: "the event's menu, which is on show throughout",
  navigationHistory: 'addresses, not records: Back still leads where it led',
  notifications: 'a toast may say why the login has ended; the cards go',
  peopleVisibility: "the event's rules for people's records, which are read once",
  router: 'mirrors the address',
  tagManager: "the event's trackers",
} as const;

const endings = new Set<string>(LOGIN_ENDED.map(({ type }) => type));

/** Wraps the reducer of the whole store, so that no feature has to empty its own slice. */
export function forgetLogin<State extends object>(reducer: ActionReducer<State>): ActionReducer<State> {
  return (state, action) => reducer(state && endings.has(action.type) ? withoutPersonalSlices(state) : state, action);
}

function withoutPersonalSlices<State extends object>(state: State): State {
  return Object.fromEntries(Object.entries(state).filter(([slice]) => slice in OUTLIVES_LOGIN)) as State;
}
