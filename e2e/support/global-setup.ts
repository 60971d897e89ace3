import { existsSync } from 'node:fs';
import { makeNextRelease } from './next-release';

export const PREVIEW_FOLDER = 'dist/preview/browser';
/** The preview build without this project's own optimisations, as Angular's compiler writes it. */
export const PLAIN_FOLDER = 'dist/plain/browser';
/** The build that end-to-end tests deploy as the next release while the app is open. */
export const NEXT_RELEASE_FOLDER = 'dist/next-release';

export default function prepareBuilds(): void {
  if (!existsSync(PREVIEW_FOLDER)) throw new Error('There is no build to test: run `npm run journeys`.');
  makeNextRelease(PREVIEW_FOLDER, NEXT_RELEASE_FOLDER);
}
