import type { Locator, Page } from '@playwright/test';
import { button } from './locators';

/**
 * Taps "Try again", or does nothing if an automatic retry has just removed this button. Call it after the button has
 * appeared and the fault has ended.
 */
export async function tryAgain(scope: Page | Locator, name = 'Try again'): Promise<void> {
  await button(scope, name).evaluateAll(([control]) => (control as HTMLElement | undefined)?.click());
}
