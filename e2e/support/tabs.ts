import { expect, type Page } from '@playwright/test';

/** Opens a tab, and waits until it has replaced the last one. */
export async function openTab(page: Page, name: string): Promise<void> {
  const tab = page.getByRole('tab', { name });
  await tab.click();
  await expect(tab).toHaveAttribute('aria-selected', 'true');
}
