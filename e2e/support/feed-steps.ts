import type { Locator, Page } from '@playwright/test';
import { MODULE_IDS } from '@sandbox/platform/module-ids';
import { button } from './locators';

export const FEED_PATH = `/demo/modules/${MODULE_IDS.feed}/feed`;

export const feedPost = (page: Page, text: string) => page.getByRole('article').filter({ hasText: text });

export async function choosePostAction(post: Locator, entry: string): Promise<void> {
  await post.getByRole('button', { name: 'Open actions for this post' }).click();
  await button(post.page(), entry).click();
}
