import { expect, type Page } from '@playwright/test';

/** Opens a tab of the page, and waits until this tab is selected. */
export async function openTab(page: Page, name: string): Promise<void> {
  const tab = page.getByRole('tab', { name });
  await tab.click();
  await expect(tab).toHaveAttribute('aria-selected', 'true');
}
