import { expect, type Page } from '@playwright/test';

/**
 * Runs in the page: returns whether the service worker has cached the running release. Checks only one file of each
 * group that `ngsw-config.json` prefetches.
 */
async function isInstalled(): Promise<boolean> {
  const main = document.querySelector<HTMLScriptElement>('script[src^=main]')?.src ?? '';
  const files = [main, '/assets/lottie-animations/warning.json'];
  const cachedResponses = await Promise.all(files.map((file) => caches.match(file)));
  // Check the worker's state, too. If a script was missing, the worker serves no files until it has the next release.
  return cachedResponses.every(Boolean) && (await (await fetch('/ngsw/state')).text()).includes('Driver state: NORMAL');
}

export const waitForServiceWorker = (page: Page) =>
  expect.poll(() => page.evaluate(isInstalled).catch(() => false), { timeout: 45_000 }).toBe(true);
