import type { ActionReducer } from '@ngrx/store';

/** Reports an error in a reducer, and keeps the state. Otherwise it would end the store, and with it every page. */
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
