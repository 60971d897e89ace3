import { fetchFile, pauseAfter } from './fetch-file';
import { tabRecord } from './tab-record';

const record = tabRecord('starts-in-vain');

/** How often in a row the document has been loaded anew without a page to show for it. */
export const startsInVain = {
  count: (): number => Number(record.read() ?? 0),
  add: (): void => record.write(startsInVain.count() + 1),
  forget: (): void => record.remove(),
};

/** The host page may be another by now, after a release. */
async function fetchStart(): Promise<void> {
  const answer = await fetch(location.pathname);
  const page = new DOMParser().parseFromString(await answer.text(), 'text/html');
  const files = page.querySelectorAll('script[src], link[rel=modulepreload], link[rel=stylesheet]');
  if (!answer.ok || files.length === 0) throw new Error(`The host page: ${answer.status}`);
  await Promise.all(
    Array.from(files, (file) => fetchFile(file.getAttribute('src') ?? file.getAttribute('href') ?? '')),
  );
}

/**
 * For a file that the app cannot start without. Once all of them are there, the document is loaded anew, since some
 * browsers remember a lost script. Nobody has typed anything yet.
 */
export async function startAgain(reason: unknown): Promise<void> {
  console.warn(reason);
  startsInVain.add();
  for (let tries = startsInVain.count(); ; tries++) {
    await pauseAfter(tries);
    try {
      await fetchStart();
      location.reload();
      return;
    } catch (error) {
      console.warn(error);
    }
  }
}
