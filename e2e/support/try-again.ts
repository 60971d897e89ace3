import type { Locator, Page } from '@playwright/test';
import { button } from './locators';

/**
 * Taps "Try again" once the journey has seen it and mended what had failed. The app asks by itself, too, and may have taken
 * the button away by now.
 */
export async function tryAgain(scope: Page | Locator, name = 'Try again'): Promise<void> {
  await button(scope, name).evaluateAll(([control]) => (control as HTMLElement | undefined)?.click());
}
