import { LOGIN_ENDED } from '@core/authentication/login-ended';
import type { ActionReducer } from '@ngrx/store';

/** The slices of the store that are kept when a login ends, each with the reason. All other slices are emptied. */
export const SLICES_OUTLIVING_LOGIN = {
  appCore: 'the event that stays open, and its settings',
  authentication: 'the login itself: it keeps what belongs to the device',
  banner: "the event's message, and the consent given on this device",
  globalSettings: "the event's rules for meetings",
  login: 'the login page, which may be open already',
  navigation: "the event's menu, which stays visible",
  navigationHistory: 'contains URLs, not records, so that Back still works',
  notifications: 'a toast may say why the login has ended; other cards are removed',
  peopleVisibility: "the event's rules for people's records, which are read once",
  router: 'mirrors the URL',
  tagManager: "the event's trackers",
} as const;

const loginEndedTypes = new Set<string>(LOGIN_ENDED.map(({ type }) => type));

/**
 * A meta-reducer that empties all slices except `SLICES_OUTLIVING_LOGIN` when a login ends, so that features needn't do
 * so themselves.
 */
export function forgetLogin<State extends object>(reducer: ActionReducer<State>): ActionReducer<State> {
  return (state, action) =>
    reducer(state && loginEndedTypes.has(action.type) ? withoutPersonalSlices(state) : state, action);
}

function withoutPersonalSlices<State extends object>(state: State): State {
  return Object.fromEntries(Object.entries(state).filter(([slice]) => slice in SLICES_OUTLIVING_LOGIN)) as State;
}
