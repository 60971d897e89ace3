import type { ActionReducer } from '@ngrx/store';

/**
 * A meta-reducer that reports errors and keeps the state. Otherwise, an error would stop the store, and thus all pages.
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
