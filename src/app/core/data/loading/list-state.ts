import { statusOnFailure, statusOnRefresh, type LoadStatus } from './load-status';

/** The state of a list that is fetched in full and searched on the device. Features can extend it. */
export interface ListState<Row> {
  status: LoadStatus;
  rows: Row[];
  searchTerm: string;
}

export function initialListState<Row>(): ListState<Row> {
  return { status: 'loading', rows: [], searchTerm: '' };
}

// Reducer functions for `on`, such as `on(PageActions.refreshPageData, refreshStarted)`.

export function refreshStarted<State extends { status: LoadStatus }>(state: State): State {
  return { ...state, status: statusOnRefresh(state.status) };
}

export function loadFailed<State extends { status: LoadStatus }>(state: State): State {
  return { ...state, status: statusOnFailure(state.status) };
}

export function listLoaded<State extends ListState<unknown>>(state: State, rows: State['rows']): State {
  return { ...state, status: 'loaded', rows };
}

export function listSearched<State extends { searchTerm: string }>(
  state: State,
  { searchTerm }: { searchTerm: string },
): State {
  return { ...state, searchTerm };
}
