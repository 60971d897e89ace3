/**
 * Where a page's data stands. A pull is "refreshing" while earlier data is held and "retrying" while none is,
 * which decides what the page falls back to if it fails.
 */
export type LoadStatus = 'loading' | 'loaded' | 'failed' | 'refreshing' | 'retrying';

export function holdsData(status: LoadStatus): boolean {
  return status === 'loaded' || status === 'refreshing';
}

export function isRefreshing(status: LoadStatus): boolean {
  return status === 'refreshing' || status === 'retrying';
}

export function statusOnRefresh(status: LoadStatus): LoadStatus {
  return holdsData(status) ? 'refreshing' : 'retrying';
}

/** Held data outlives a failure; only a page with nothing to show has failed. */
export function statusOnFailure(status: LoadStatus): LoadStatus {
  return holdsData(status) ? 'loaded' : 'failed';
}
