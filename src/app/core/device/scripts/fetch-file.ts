import { backoffDelay } from '@core/util/streams/backoff-delay';

/** A download is aborted if no data arrives for this long. A slow download that still receives data continues. */
const STALL_TIMEOUT_MS = 30_000;

/** The file no longer exists, because a release has replaced it. */
export class ReplacedFileError extends Error {}

/** Resolves when the browser has cached the file, so that it can be used without another download. */
export async function fetchFile(file: string): Promise<void> {
  const download = new AbortController();
  let stallTimer: number | undefined;
  const restartStallTimer = () => {
    clearTimeout(stallTimer);
    stallTimer = window.setTimeout(() => download.abort(new Error(`${file} has stalled.`)), STALL_TIMEOUT_MS);
  };
  restartStallTimer();
  try {
    const response = await fetch(file, { signal: download.signal });
    // For a missing file, some servers send `index.html` with status 200.
    const isHostPage = response.ok && response.headers.get('Content-Type')?.startsWith('text/html');
    if (response.status === 404 || isHostPage) throw new ReplacedFileError(`${file} no longer exists.`);
    if (!response.ok) throw new Error(`${file}: ${response.status}`);
    // Reads the whole body, because the connection may still fail.
    const parts = response.body?.getReader();
    while (parts && !(await parts.read()).done) restartStallTimer();
  } finally {
    clearTimeout(stallTimer);
  }
}

export function waitBeforeRetry(attempts: number): Promise<unknown> {
  return new Promise((resolve) => {
    setTimeout(resolve, backoffDelay(attempts));
    // A click ends the delay, because the user may be waiting for the file.
    for (const event of ['online', 'click']) addEventListener(event, resolve, { capture: true, once: true });
  });
}
