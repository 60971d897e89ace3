import { existsSync } from 'node:fs';
import { makeNextRelease } from './next-release';

export const PREVIEW_FOLDER = 'dist/preview/browser';
/** The compiler's own files of the same build. */
export const PLAIN_FOLDER = 'dist/plain/browser';
/** What a journey deploys while the app is open. */
export const NEXT_RELEASE_FOLDER = 'dist/next-release';

export default function prepareBuilds(): void {
  if (!existsSync(PREVIEW_FOLDER)) throw new Error('There is no build to test: run `npm run journeys`.');
  makeNextRelease(PREVIEW_FOLDER, NEXT_RELEASE_FOLDER);
}
