import type { Locator, Page } from '@playwright/test';

export const PAGE = '/demo/user/meetings';

export const button = (scope: Page | Locator, name: string | RegExp) =>
  scope.getByRole('button', { name, exact: true });
export const cards = (page: Page, text = '') => page.getByRole('main').getByRole('article').filter({ hasText: text });

export async function chooseFromMenu(page: Page, card: Locator, entry: string) {
  await button(card, 'Open context menu').click();
  await button(page.getByRole('dialog'), entry).click();
}
