/**
 * Where a page's data stands. After a pull to refresh it is "refreshing" if earlier data is there, and "retrying" if
 * there is none. That decides what the page shows if the refresh fails.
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
