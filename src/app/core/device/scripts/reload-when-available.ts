import { fetchFile, waitBeforeRetry } from './fetch-file';

/**
 * Counts the app's reloads since a page of an event last opened. The count is kept in the history entry, which outlives
 * a reload even where the browser blocks storage. Keep the property's name `startsInVain`, because earlier releases use
 * it, too.
 */
export const failedStarts = {
  count: (): number => (history.state as { startsInVain?: number } | null)?.startsInVain ?? 0,
  set: (count: number): void => {
    if (count !== failedStarts.count()) history.replaceState({ ...history.state, startsInVain: count }, '');
  },
};

const TIMEOUT_MS = 30_000;

/** Fetches `index.html`, its scripts and its style sheets, which a release may have changed. */
async function fetchStartFiles(): Promise<void> {
  const response = await fetch(location.pathname, { signal: AbortSignal.timeout(TIMEOUT_MS) });
  const page = new DOMParser().parseFromString(await response.text(), 'text/html');
  const files = page.querySelectorAll('script[src], link[rel=modulepreload], link[rel=stylesheet]');
  if (!response.ok || files.length === 0) throw new Error(`Failed to load index.html: ${response.status}`);
  await Promise.all(
    Array.from(files, (file) => fetchFile(file.getAttribute('src') ?? file.getAttribute('href') ?? '')),
  );
}

/** Removes the iframe in `index.html` that reloads the page if none of the app's scripts has loaded. */
export function stopStartWatchdog(): void {
  document.getElementById('pv-start-watch')?.remove();
}

/**
 * Call when a start-up file fails to load. Waits until all start-up files are available, then reloads the page, because
 * some browsers cache the failure. The reload loses nothing, because the user has typed nothing yet.
 */
export async function reloadWhenAvailable(reason: unknown): Promise<void> {
  stopStartWatchdog();
  console.warn(reason);
  failedStarts.set(failedStarts.count() + 1);
  for (let attempts = failedStarts.count(); ; attempts++) {
    await waitBeforeRetry(attempts);
    try {
      await fetchStartFiles();
      location.reload();
      return;
    } catch (error) {
      console.warn(error);
    }
  }
}
