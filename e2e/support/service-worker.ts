import { expect, type Page } from '@playwright/test';

/** Runs in the page: returns whether the worker has cached the open release, with all prefetched files. */
async function isInstalled(): Promise<boolean> {
  const main = document.querySelector<HTMLScriptElement>('script[src^=main]')?.src ?? '';
  const files = [main, '/assets/lottie-animations/warning.json'];
  const kept = await Promise.all(files.map((file) => caches.match(file)));
  // If a script was missing, the worker serves nothing until it has the next release.
  return kept.every(Boolean) && (await (await fetch('/ngsw/state')).text()).includes('Driver state: NORMAL');
}

export const waitForServiceWorker = (page: Page) =>
  expect.poll(() => page.evaluate(isInstalled).catch(() => false), { timeout: 45_000 }).toBe(true);
