import { expect, type Locator, type Page } from '@playwright/test';
import { CAST } from '@sandbox/platform/cast';
import { button, field } from './locators';

export const MEETINGS_PATH = '/demo/user/meetings';

export const meetingCards = (page: Page, text = '') =>
  page.getByRole('main').getByRole('article').filter({ hasText: text });

export async function chooseMeetingAction(page: Page, card: Locator, entry: string) {
  await button(card, 'Open context menu').click();
  await button(page.getByRole('dialog'), entry).click();
  // Until the menu has closed, the form may still be that of a new meeting, and can lose the focus to the menu.
  await expect(page.locator('ion-popover')).toHaveCount(0);
}

/** Fills the form of a new meeting with Tom, without a subject. */
export async function fillMeetingForm(page: Page): Promise<void> {
  const form = page.locator('pv-meeting-form');
  await form.getByRole('button', { name: 'Choose a person to meet' }).click();
  await form.getByRole('searchbox').fill('Lindqvist');
  await form.getByRole('button', { name: CAST.tom.name }).click();
  await form.getByRole('combobox', { name: 'Choose event location' }).selectOption('Roof Terrace');
  await page.getByRole('textbox', { name: 'Description' }).fill('Bring the delivery counts');
  await field(page, 'Date').fill('2026-06-10');
  await form.getByRole('button', { name: /^Time/ }).click();
  await page.getByRole('button', { name: /^16:40 -/ }).click();
  await button(page, 'Confirm selection').click();
  await expect(page.locator('pv-time-picker-dialog')).toHaveCount(0);
}
