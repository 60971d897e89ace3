import type { ActionReducer } from '@ngrx/store';

/**
 * A meta-reducer that reports an error in a reducer, and keeps the state. Otherwise, the error would stop the store,
 * and with it all pages.
 */
export function keepStateOnError<State>(reducer: ActionReducer<State>): ActionReducer<State> {
  return (state, action) => {
    try {
      return reducer(state, action);
    } catch (error) {
      if (!state) throw error;
      reportError(error);
      return state;
    }
  };
}
