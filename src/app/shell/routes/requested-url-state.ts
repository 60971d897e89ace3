interface RequestedUrlState {
  page?: string;
}

// If an event fails to open, the history entry of `AppFailedComponent` stores the requested URL, so that the URL
// survives a reload.

export function requestedUrlState(url: string): RequestedUrlState {
  return { page: url };
}

export function requestedUrlFrom(historyState: unknown): string | undefined {
  return (historyState as RequestedUrlState | null)?.page;
}
