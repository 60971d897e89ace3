import type { Page } from '@playwright/test';

/** Answers each matching request so much later by the page's clock, which the journey moves on. */
export async function delayResponse(page: Page, address: string | RegExp, milliseconds: number): Promise<void> {
  await page.route(address, async (route) => {
    try {
      const due = (await page.evaluate(() => Date.now())) + milliseconds;
      await page.waitForFunction((time) => Date.now() >= time, due, { timeout: 0 });
      await route.continue();
    } catch {
      // The page has given the request up, or is gone.
    }
  });
}
