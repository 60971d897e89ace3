interface RememberedPage {
  page?: string;
}

// The history entry of the page that stands in for an event that has not opened holds the page asked for, so that it
// outlives a reload.

export function requestedUrlState(page: string): RememberedPage {
  return { page };
}

export function requestedUrlFrom(historyState: unknown): string | undefined {
  return (historyState as RememberedPage | null)?.page;
}
