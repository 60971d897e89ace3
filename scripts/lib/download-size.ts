import { readFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { brotliCompressSync } from 'node:zlib';

export const FIRST_DOWNLOAD_BUDGET_KB = 240;

const HOST_PAGE_FILE = /(?:src|href)="([^"]+\.(?:js|css))"/g;
const STATIC_IMPORT = /(?:from|import)\s*["'`]\.\/([^"'`]+\.js)["'`]/g;

const captures = (text: string, pattern: RegExp) => [...text.matchAll(pattern)].flatMap((match) => match[1] ?? []);

/** The Brotli size of the scripts and styles that the host page loads, with all that they import statically. */
export function firstDownloadKb(hostPage: string): number {
  const files = new Set(captures(readFileSync(hostPage, 'utf8'), HOST_PAGE_FILE));
  let bytes = 0;
  for (const file of files) {
    const content = readFileSync(join(dirname(hostPage), file), 'utf8');
    bytes += brotliCompressSync(content).length;
    for (const imported of captures(content, STATIC_IMPORT)) files.add(imported);
  }
  return bytes / 1000;
}
