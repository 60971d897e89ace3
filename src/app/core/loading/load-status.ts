/** Where a page's data stands. After a pull to refresh it is "refreshing" if earlier data is there. */
export type LoadStatus = 'loading' | 'loaded' | 'failed' | 'refreshing';

export function holdsData(status: LoadStatus): boolean {
  return status === 'loaded' || status === 'refreshing';
}

export function statusOnRefresh(status: LoadStatus): LoadStatus {
  return holdsData(status) ? 'refreshing' : 'loading';
}

/** Held data outlives a failure; only a page with nothing to show has failed. */
export function statusOnFailure(status: LoadStatus): LoadStatus {
  return holdsData(status) ? 'loaded' : 'failed';
}
