import type { Page } from '@playwright/test';

/** Delays each matching request by `milliseconds` of the page's controlled clock, not of real time. */
export async function delayResponse(page: Page, url: string | RegExp, milliseconds: number): Promise<void> {
  await page.route(url, async (route) => {
    try {
      const due = (await page.evaluate(() => Date.now())) + milliseconds;
      await page.waitForFunction((time) => Date.now() >= time, due, { timeout: 0 });
      await route.continue();
    } catch {
      // The page has cancelled the request, or is closed.
    }
  });
}
