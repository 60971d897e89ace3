interface RequestedUrlState {
  page?: string;
}

// The history entry of the page that stands in for an event that has not opened holds the page asked for, so that it
// outlives a reload.

export function requestedUrlState(url: string): RequestedUrlState {
  return { page: url };
}

export function requestedUrlFrom(historyState: unknown): string | undefined {
  return (historyState as RequestedUrlState | null)?.page;
}
