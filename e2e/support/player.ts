import { expect, type Page } from '@playwright/test';

export async function expectPlaying(page: Page): Promise<void> {
  const position = () => page.locator('mux-player').evaluate((player: HTMLMediaElement) => player.currentTime);
  await expect.poll(position, { timeout: 15_000 }).toBeGreaterThan(0.3);
}
