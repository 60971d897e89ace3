import { readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';

const ASSIGN_VERSION = /async assignVersion\(event\) \{[^]*?\n {4}\}\n/;

/**
 * Lets the app open on a device whose storage is full. Angular's service worker stores which release each page gets,
 * and serves no page if that write fails. The patch ignores only this failure: a release whose files can't be stored
 * still counts as incomplete. Returns whether the code to patch was found.
 */
export function patchWorkerForFullStorage(outputPath: string): boolean {
  const path = join(outputPath, 'browser', 'ngsw-worker.js');
  const worker = readFileSync(path, 'utf8');
  const patched = worker.replace(ASSIGN_VERSION, (method) =>
    method.replaceAll('await this.sync();', 'await this.sync().catch(() => undefined);'),
  );
  writeFileSync(path, patched);
  return patched !== worker;
}
