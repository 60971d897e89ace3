/** "refreshing" means that earlier data is still visible while a pull to refresh is pending. */
export type LoadStatus = 'loading' | 'loaded' | 'failed' | 'refreshing';

export function holdsData(status: LoadStatus): boolean {
  return status === 'loaded' || status === 'refreshing';
}

export function statusOnRefresh(status: LoadStatus): LoadStatus {
  return holdsData(status) ? 'refreshing' : 'loading';
}

/** A failed refresh keeps the earlier data. */
export function statusOnFailure(status: LoadStatus): LoadStatus {
  return holdsData(status) ? 'loaded' : 'failed';
}
