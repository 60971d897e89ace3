// If a module fails to load, some browsers cache the failure until the page reloads. So a script's files are fetched
// with retries first, and only then imported. The build wraps every `import()` in `importScript`.
import { defer, fromEvent } from 'rxjs';
import { fetchFile, waitBeforeRetry, ReplacedFileError } from './fetch-file';

const MAX_FOREGROUND_ATTEMPTS = 3;

/** A script could not be loaded because of a network or server error. */
export class ScriptLoadError extends Error {
  constructor(file: string, cause: unknown) {
    super(`The script ${file} failed to load.`, { cause });
  }
}

/** Only a reload helps: a release has replaced the script, or the browser has cached the failure. */
export class ReloadRequiredError extends ScriptLoadError {}

const OUTDATED = 'pv-outdated';
const announceOutdated = () => dispatchEvent(new Event(OUTDATED));
/** Emits when a script can only be loaded after a reload. */
export const reloadRequired$ = defer(() => fromEvent(window, OUTDATED));

const fetchedFiles = new Set<string>();
let isUserWaiting = false;

/** Imports in `load` give up after a few attempts, because the user is waiting. Others are retried until they load. */
export function failFast<Code>(load: () => Code): Code {
  isUserWaiting = true;
  try {
    return load();
  } finally {
    isUserWaiting = false;
  }
}

async function fetchWithRetries(file: string, isForeground: boolean): Promise<void> {
  for (let attempts = 1; !fetchedFiles.has(file); attempts++) {
    try {
      await fetchFile(file);
      fetchedFiles.add(file);
    } catch (error) {
      console.warn(error);
      if (error instanceof ReplacedFileError) {
        if (attempts === 1) announceOutdated();
        if (isForeground) throw new ReloadRequiredError(file, error);
      }
      if (isForeground && (attempts === MAX_FOREGROUND_ATTEMPTS || !navigator.onLine))
        throw new ScriptLoadError(file, error);
      await waitBeforeRetry(attempts);
    }
  }
}

/** Whether `index.html` preloads the file. */
const isPreloaded = (file: string) => !!document.querySelector(`link[rel=modulepreload][href="${file}"]`);

export async function importScript<Code>(load: () => Promise<Code>, ...files: string[]): Promise<Code> {
  const isForeground = isUserWaiting;
  const fetchAll = (requiredFiles: string[]) =>
    Promise.all(requiredFiles.map((file) => fetchWithRetries(file, isForeground)));
  await fetchAll(files.filter((file) => !isPreloaded(file)));
  try {
    const code = await load();
    files.forEach((file) => fetchedFiles.add(file));
    return code;
  } catch (firstError) {
    // While an external page is loading, WebKit rejects every other request. So the files are fetched again, which
    // succeeds once the user goes back.
    files.forEach((file) => fetchedFiles.delete(file));
    await fetchAll(files);
    return load().catch((error: unknown) => {
      // The same error twice means that the script has loaded, but throws when it runs.
      if (error === firstError) throw error;
      announceOutdated();
      throw new ReloadRequiredError(files.join(), error);
    });
  }
}
