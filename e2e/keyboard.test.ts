import type { Locator, Page } from '@playwright/test';
import { CAST, PASSWORD } from '@sandbox/platform/cast';
import { expect, test } from './support/journey';
import { button } from './support/locators';
import { field } from './support/login-steps';
import { untilHome } from './support/moves';

/** Presses Tab until the control has the focus, as somebody without a pointer must. */
async function tabTo(page: Page, control: Locator): Promise<void> {
  await control.waitFor();
  const hasFocus = () => control.evaluate((element) => element.matches(':focus-within'));
  for (let presses = 0; presses < 120 && !(await hasFocus()); presses++) await page.keyboard.press('Tab');
  expect(await hasFocus(), `Tab reaches ${String(control)}`).toBe(true);
}

async function use(page: Page, control: Locator, key = 'Enter'): Promise<void> {
  await expect(control).toBeEnabled();
  await tabTo(page, control);
  await page.keyboard.press(key);
}

async function write(page: Page, control: Locator, text: string): Promise<void> {
  await tabTo(page, control);
  await page.keyboard.type(text);
}

const menuEntry = (page: Page, name: string) =>
  page.getByRole('navigation', { name: 'Main Navigation' }).getByRole('link', { name });

test('the keyboard alone logs in from the toolbar and adds a session', async ({ page, visit }) => {
  await visit('/demo');
  await untilHome(page);
  await use(page, button(page, 'Log In'));
  // The menu takes the focus once it is open, from wherever Tab has led by then.
  await expect(page.getByRole('navigation', { name: 'Profile navigation' })).toBeFocused();
  await use(page, page.locator('.pv-sidebar-right-login'));
  await write(page, field(page, 'Email Address'), `${CAST.tom.email}\n`);
  await write(page, field(page, 'Password'), `${PASSWORD}\n`);
  await untilHome(page);

  await use(page, menuEntry(page, 'Agenda'));
  const workshop = page.locator('pv-agenda-card').filter({ hasText: 'fifteen-minute' });
  await use(page, workshop.getByLabel('Add to your event schedule'), 'Space');
  await expect(workshop.getByLabel('Remove from your event schedule')).toBeFocused();
});

test('the keyboard alone asks a question', async ({ page, visit }) => {
  await visit('/demo', { as: CAST.maya });
  await untilHome(page);
  await use(page, menuEntry(page, 'Q&A'));
  await use(page, page.getByRole('button', { name: 'Streets for people' }));
  const ask = page.getByRole('button', { name: 'Ask A Question' });
  await use(page, ask);
  await write(page, page.getByRole('textbox', { name: 'Type a question' }), 'What did it cost?');
  await use(page, button(page, 'Submit'));
  await expect(page.getByRole('listitem').filter({ hasText: 'What did it cost?' })).toBeVisible();
  await expect(ask).toBeFocused();
});

test('the keyboard alone answers a poll', async ({ page, visit }) => {
  await visit('/demo/live-polling/1', { as: CAST.maya });
  await use(page, button(page, 'Wider pavements'), 'Space');
  await expect(button(page, 'Wider pavements')).toHaveAttribute('aria-pressed', 'true');
  await use(page, button(page, 'Submit'));
  await expect(page.getByText('Response submitted!')).toBeVisible();
});

test('the keyboard alone sends a chat', async ({ page, visit }) => {
  await visit('/demo', { as: CAST.maya });
  await untilHome(page);
  await use(page, button(page, 'Chat'));
  const popup = page.getByRole('dialog', { name: 'Messages' });
  await use(page, popup.getByRole('button', { name: CAST.tom.name }));
  const message = popup.getByRole('textbox', { name: 'Message' });
  await write(page, message, 'See you at the quay\n');
  await expect(popup.getByRole('log')).toContainText('See you at the quay');
  await expect(message).toBeFocused();
});
