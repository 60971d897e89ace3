import { readFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { brotliCompressSync } from 'node:zlib';

export const FIRST_DOWNLOAD_BUDGET_KB = 200;
/** The budget for the first download of a plain build (`npm run build -- --plain`). */
export const PLAIN_FIRST_DOWNLOAD_BUDGET_KB = 260;
/** The budget for all scripts that a first visit fetches before the agenda is visible. */
export const AGENDA_SCRIPT_BUDGET_KB = 260;
export const AGENDA_FONT_BUDGET_KB = 100;

const HOST_PAGE_FILE = /(?:src|href)="([^"]+\.(?:js|css))"/g;
const STATIC_IMPORT = /(?:from|import)\s*["'`]\.\/([^"'`]+\.js)["'`]/g;
/**
 * Also matches `import()`, because the main script contains only the framework, and immediately imports the app's own
 * code.
 */
const ANY_IMPORT = /(?:from|import)\s*\(?\s*["'`]\.\/([^"'`]+\.js)["'`]/g;

const captures = (text: string, pattern: RegExp) => [...text.matchAll(pattern)].flatMap((match) => match[1] ?? []);

/**
 * For each hosted service, a string that identifies the code of its client. The app must start without these clients,
 * however small they are.
 */
const HOSTED_CLIENTS = { Ably: 'ably-js', Firebase: '@firebase/' };

/** Returns the contents of the files in `index.html`, and of the scripts that they load immediately. */
function readFirstDownload(hostPage: string): string[] {
  const files = new Set(captures(readFileSync(hostPage, 'utf8'), HOST_PAGE_FILE));
  const contents: string[] = [];
  for (const file of files) {
    const content = readFileSync(join(dirname(hostPage), file), 'utf8');
    contents.push(content);
    const pattern = file.startsWith('main-') ? ANY_IMPORT : STATIC_IMPORT;
    for (const imported of captures(content, pattern)) files.add(imported);
  }
  return contents;
}

/** Returns the size of the first download, compressed with Brotli. */
export function firstDownloadKb(hostPage: string): number {
  return readFirstDownload(hostPage).reduce((bytes, content) => bytes + brotliCompressSync(content).length, 0) / 1000;
}

export function clientsInFirstDownload(hostPage: string): string[] {
  const code = readFirstDownload(hostPage).join();
  return Object.entries(HOSTED_CLIENTS).flatMap(([name, mark]) => (code.includes(mark) ? [name] : []));
}
