import type { ActionReducer } from '@ngrx/store';

/** The store ends with the first error in a reducer, and every page with it. An odd answer must cost no more than itself. */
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
