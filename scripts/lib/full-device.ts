import { readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';

const ASSIGN_VERSION = /async assignVersion\(event\) \{[^]*?\n {4}\}\n/;

/**
 * Angular's service worker notes which release each page gets, and refuses the page if it cannot write that down. On a
 * device whose storage is full, the app would never open. So this one write may fail, while a release whose files could
 * not be written is still incomplete. Gives whether the place was found.
 */
export function patchWorkerForFullStorage(outputPath: string): boolean {
  const path = join(outputPath, 'browser', 'ngsw-worker.js');
  const worker = readFileSync(path, 'utf8');
  const mended = worker.replace(ASSIGN_VERSION, (method) =>
    method.replaceAll('await this.sync();', 'await this.sync().catch(() => undefined);'),
  );
  writeFileSync(path, mended);
  return mended !== worker;
}
