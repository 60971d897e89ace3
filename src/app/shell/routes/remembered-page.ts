interface RememberedPage {
  page?: string;
  /** How often in a row it has failed. */
  failures?: number;
}

// The history entry of a page that stands in for a failed one holds the page asked for, so that it outlives a reload.

export function rememberPage(page: string, failures = 1): RememberedPage {
  return { page, failures };
}

export function rememberedPage(historyState: unknown): string | undefined {
  return (historyState as RememberedPage | null)?.page;
}

export function rememberedFailures(historyState: unknown): number {
  return (historyState as RememberedPage | null)?.failures ?? 0;
}
