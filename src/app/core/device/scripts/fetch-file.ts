import { backoffDelay } from '@core/util/streams/backoff-delay';

/** A download of which nothing has come for this long is begun anew. One that is only slow is not. */
const LONGEST_SILENCE_MS = 30_000;

/** The server has no such file any more: a release has taken its place. */
export class ReplacedFileError extends Error {}

/** Resolves once the browser holds the file, so that whatever uses it next cannot lose it on the way. */
export async function fetchFile(file: string): Promise<void> {
  const download = new AbortController();
  let silence: number | undefined;
  const listenOn = () => {
    clearTimeout(silence);
    silence = window.setTimeout(() => download.abort(new Error(`${file} does not come.`)), LONGEST_SILENCE_MS);
  };
  listenOn();
  try {
    const answer = await fetch(file, { signal: download.signal });
    // Some servers answer with the host page in place of what they lack. A page with an error's status is no such answer.
    const isHostPage = answer.ok && answer.headers.get('Content-Type')?.startsWith('text/html');
    if (answer.status === 404 || isHostPage) throw new ReplacedFileError(`${file} is gone.`);
    if (!answer.ok) throw new Error(`${file}: ${answer.status}`);
    // The connection may still be lost halfway.
    const parts = answer.body?.getReader();
    while (parts && !(await parts.read()).done) listenOn();
  } finally {
    clearTimeout(silence);
  }
}

export function waitBeforeRetry(tries: number): Promise<unknown> {
  return new Promise((resolve) => {
    setTimeout(resolve, backoffDelay(tries));
    // A tap ends the pause, as it may be waiting for the file.
    for (const event of ['online', 'click']) addEventListener(event, resolve, { capture: true, once: true });
  });
}
