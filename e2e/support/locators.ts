import type { Locator, Page } from '@playwright/test';

export const button = (scope: Page | Locator, name: string | RegExp) =>
  scope.getByRole('button', { name, exact: true });

export const field = (page: Page, label: string) => page.getByLabel(label, { exact: true });

/**
 * Remembers where the target is now, and returns a function that taps there, even if another element has replaced the
 * target.
 */
export async function prepareTap(page: Page, target: Locator) {
  await target.scrollIntoViewIfNeeded();
  const box = await target.boundingBox();
  if (!box) throw new Error('There is nothing to tap.');
  return () => page.touchscreen.tap(box.x + box.width / 2, box.y + box.height / 2);
}
