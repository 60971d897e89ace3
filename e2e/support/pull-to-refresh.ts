import type { Page } from '@playwright/test';

export async function pullToRefresh(page: Page): Promise<void> {
  await page.locator('ion-refresher.refresher-native').waitFor({ state: 'attached' });
  // Pull at the edge of the page, where the mouse can't drag an image instead.
  await page.mouse.move(8, 200);
  await page.mouse.down();
  await page.mouse.move(8, 600, { steps: 12 });
  await page.mouse.up();
}
