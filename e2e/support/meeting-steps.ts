import { expect, type Locator, type Page } from '@playwright/test';
import { CAST } from '@sandbox/platform/cast';
import { button, field } from './locators';

export const MEETINGS_PATH = '/demo/user/meetings';

export const meetingCards = (page: Page, text = '') =>
  page.getByRole('main').getByRole('article').filter({ hasText: text });

export async function chooseMeetingAction(page: Page, card: Locator, entry: string) {
  await button(card, 'Open context menu').click();
  await button(page.getByRole('dialog'), entry).click();
  // Wait until the menu has closed. Before that, the page might not show the selected meeting yet, and the menu might
  // take the focus from a field.
  await expect(page.locator('ion-popover')).toHaveCount(0);
}

/** Fills in the form to invite Tom to a meeting, except for the subject. */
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
