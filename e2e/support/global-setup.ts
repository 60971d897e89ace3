import { existsSync } from 'node:fs';

export const PREVIEW_FOLDER = 'dist/preview/browser';

export default function requireBuild(): void {
  if (!existsSync(PREVIEW_FOLDER)) throw new Error('There is no build to test: run `npm run journeys`.');
}
