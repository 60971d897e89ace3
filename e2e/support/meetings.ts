import type { Locator, Page } from '@playwright/test';
import { button } from './locators';

export const PAGE = '/demo/user/meetings';

export const cards = (page: Page, text = '') => page.getByRole('main').getByRole('article').filter({ hasText: text });

export async function chooseFromMenu(page: Page, card: Locator, entry: string) {
  await button(card, 'Open context menu').click();
  await button(page.getByRole('dialog'), entry).click();
}
