// Some browsers remember a module that has failed on the network until the document is replaced. So the files of a script
// are fetched first, until they are there, and only then imported. The build puts this around every `import()`.
import { defer, fromEvent } from 'rxjs';
import { fetchFile, waitBeforeRetry, ReplacedFileError } from './fetch-file';

const TRIES_FOR_USER = 3;

/** A script could not be loaded because of a network or server error. */
export class ScriptLoadError extends Error {
  constructor(file: string, cause: unknown) {
    super(`The script ${file} cannot be had.`, { cause });
  }
}

/** Only a reload helps: a release has replaced the script, or the browser has cached the failure. */
export class ReloadRequiredError extends ScriptLoadError {}

const OUTDATED = 'pv-outdated';
const announceOutdated = () => dispatchEvent(new Event(OUTDATED));
/** Emits when a script can only be loaded after a reload. */
export const reloadRequired$ = defer(() => fromEvent(window, OUTDATED));

const held = new Set<string>();
let userWaits = false;

/** For code that the user waits for: fails after a few attempts. Other code is retried until it loads. */
export function failFast<Code>(load: () => Code): Code {
  userWaits = true;
  try {
    return load();
  } finally {
    userWaits = false;
  }
}

async function obtain(file: string, isForUser: boolean): Promise<void> {
  for (let tries = 1; !held.has(file); tries++) {
    try {
      await fetchFile(file);
      held.add(file);
    } catch (error) {
      console.warn(error);
      if (error instanceof ReplacedFileError) {
        if (tries === 1) announceOutdated();
        if (isForUser) throw new ReloadRequiredError(file, error);
      }
      if (isForUser && (tries === TRIES_FOR_USER || !navigator.onLine)) throw new ScriptLoadError(file, error);
      await waitBeforeRetry(tries);
    }
  }
}

/** What the host page has asked for as a module is on its way already. */
const isPreloaded = (file: string) => !!document.querySelector(`link[rel=modulepreload][href="${file}"]`);

export async function importScript<Code>(load: () => Promise<Code>, ...files: string[]): Promise<Code> {
  const isForUser = userWaits;
  const obtainAll = (wanted: string[]) => Promise.all(wanted.map((file) => obtain(file, isForUser)));
  await obtainAll(files.filter((file) => !isPreloaded(file)));
  try {
    const code = await load();
    files.forEach((file) => held.add(file));
    return code;
  } catch (lost) {
    // Safari's engine refuses every file from the moment that an outside page is asked for until it arrives. So they are
    // fetched again, which succeeds after a Back.
    files.forEach((file) => held.delete(file));
    await obtainAll(files);
    return load().catch((error: unknown) => {
      // The same error again means that the script is there, and fails as it runs.
      if (error === lost) throw error;
      announceOutdated();
      throw new ReloadRequiredError(files.join(), error);
    });
  }
}
