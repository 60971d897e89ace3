import type { Page } from '@playwright/test';
import { inboxOf, sendNotification, sendAlert } from '@sandbox/features/alerts/records';
import { POLL_GROUP_IDS } from '@sandbox/features/polls/questions';
import { CAST } from '@sandbox/platform/cast';
import type { SandboxEvent } from '@sandbox/platform/event';
import { expect, expectAccessible, test, waitForSubscribers } from '../support/journey';
import { button } from '../support/locators';

const { maya } = CAST;
const INBOX = '/demo/user/alerts';

const rows = (page: Page) => page.getByRole('list', { name: 'Alerts' }).getByRole('listitem');
const titles = (page: Page) => rows(page).getByRole('heading');
const press = (page: Page, title: string, name: string) =>
  rows(page).filter({ hasText: title }).getByRole('button', { name, exact: true }).click();
const notifyMaya = (demo: SandboxEvent, title: string) =>
  sendNotification(demo, maya, { title, text: 'Open it for the details.', deeplink: '/demo/user/account' });

async function clearCards(page: Page) {
  await page.clock.fastForward(10_000);
  await expect(page.locator('pv-notification')).toHaveCount(0);
}

test('the user marks, archives and filters alerts, and the unread count follows', async ({
  page,
  visit,
  demo,
  sandbox,
}) => {
  inboxOf(demo, maya).length = 0;
  for (const title of ['Badge ready', 'Table booked', 'Card received']) notifyMaya(demo, title);
  await visit('/demo', { as: maya });
  await expect(page.getByText('You have 3 unread alerts')).toBeVisible();
  await button(page, 'Alerts').click();
  await expect(page.getByText('You have 3 unread alerts')).toBeHidden();
  await expectAccessible(page);

  sandbox.traffic.fail('/archive/', { times: 1 });
  await press(page, 'Table booked', 'Archive');
  await expect(page.getByText('Something went wrong')).toBeVisible();
  await press(page, 'Table booked', 'Archive');
  await expect(page).toHaveTitle(/^\(2\)/);
  await clearCards(page);
  await page.getByRole('checkbox', { name: 'All Read' }).uncheck();
  await press(page, 'Card received', 'Mark as read');
  await expect(titles(page)).toHaveText(['Badge ready']);
  await expect(page).toHaveTitle(/^\(1\)/);

  await page.getByRole('checkbox', { name: 'All Unread' }).uncheck();
  await expect(titles(page)).toHaveText(['Card received', 'Badge ready']);
  await button(page, 'Archived').click();
  await press(page, 'Table booked', 'Unarchive');
  await expect(page.getByText('No alerts have been found')).toBeVisible();
  await clearCards(page);

  await button(page, 'Inbox').click();
  await button(page, 'Archive all').click();
  await button(page, 'Cancel').click();
  await expect(page.getByRole('alertdialog')).toHaveCount(0);
  await button(page, 'Mark all as read').click();
  await button(page, 'Confirm').click();
  await expect(page).not.toHaveTitle(/^\(/);
  await expect(rows(page)).toHaveCount(3);
  await clearCards(page);
  await press(page, 'Badge ready', 'View Now');
  await expect(page).toHaveURL('/demo/user/account');
});

test('scrolling skips no alert after one is archived, or after a new one arrives during a search', async ({
  page,
  visit,
  demo,
}) => {
  const offers = Array.from({ length: 45 }, (_, index) => `Offer ${index + 1}.`);
  for (const title of offers.toReversed()) notifyMaya(demo, title);
  await visit(INBOX, { as: maya });
  await waitForSubscribers(demo, { person: maya });
  await Promise.all([page.waitForResponse(/search=offer/), page.getByRole('searchbox').fill('offer')]);
  await press(page, 'Offer 3.', 'Archive');
  await expect(rows(page)).toHaveCount(19);
  notifyMaya(demo, 'Lunch is served');
  await expect(rows(page)).toHaveCount(20);

  for (const count of [40, 45]) {
    await rows(page).last().scrollIntoViewIfNeeded();
    await expect(rows(page)).toHaveCount(count);
  }
  await expect(titles(page)).toHaveText(['Lunch is served', ...offers.toSpliced(2, 1)]);
  await clearCards(page);
});

test('a failed inbox shows an error, and reloads when the user selects a tab', async ({ page, visit, sandbox }) => {
  const endFault = sandbox.traffic.fail('archived=false');
  await visit(INBOX, { as: maya });
  await expect(page.getByRole('heading', { name: 'Something went wrong' })).toBeVisible();
  endFault();
  await clearCards(page);
  await button(page, 'Inbox').click();

  await button(page, 'Load survey').click();
  await expect(page.getByText('Which main course would you like?')).toBeVisible();
});

test('a popup with a mandatory survey closes only after the survey, unless the survey doesn’t exist', async ({
  page,
  visit,
  demo,
}) => {
  const popup = (title: string, embedded_survey_id: number | null, minutes: number) =>
    sendAlert(demo, {
      title,
      description_short: 'Please answer now.',
      alert_type: 'popup',
      mandatory_completion: true,
      embedded_survey_id,
      start: demo.inMinutes(minutes),
    });
  popup('No survey', null, -3);
  popup('Lost survey', 9999, -2);
  popup('Dinner', POLL_GROUP_IDS.dinner, -1);
  await visit(INBOX, { as: maya });

  const modal = (title: string) => page.locator('ion-modal', { hasText: title });
  for (const title of ['No survey', 'Lost survey']) await modal(title).getByRole('button', { name: 'Close' }).click();
  await modal('Dinner').getByText('Harbour fish stew').click();
  await page.keyboard.press('Escape');
  await expect(modal('Dinner').getByRole('button', { name: 'Close' })).toHaveCount(0);
  await expectAccessible(page);
  await button(page, 'Submit').click();
  await button(page, 'Thank you for completing the survey').click();

  await expect(page.getByRole('dialog')).toHaveCount(0);
  const unread = () => inboxOf(demo, maya).flatMap(({ read, alert }) => (read ? [] : alert?.title));
  await expect.poll(unread).toEqual([]);
  await clearCards(page);
});

test('a popup whose mandatory survey fails can be closed, and opens again at the next start', async ({
  page,
  visit,
  demo,
  sandbox,
}) => {
  sandbox.traffic.fail('/pollresponses/submit/', { status: 404, times: 1 });
  sendAlert(demo, {
    title: 'SUBMIT',
    description_short: 'Please answer now.',
    alert_type: 'popup',
    mandatory_completion: true,
    embedded_survey_id: POLL_GROUP_IDS.dinner,
  });
  await visit(INBOX, { as: maya });
  const modal = page.locator('ion-modal');
  const close = button(modal, 'Close');
  await expect(modal.getByRole('heading', { name: 'SUBMIT', exact: true })).toBeVisible();
  await modal.getByText('Harbour fish stew').click();
  await expect(close).toHaveCount(0);
  await button(modal, 'Submit').click();
  await close.click();
  await expect(modal).toHaveCount(0);

  // The survey loads, but the request for the user's earlier answers fails.
  sandbox.traffic.fail('GET /api/apps/demo/pollresponses/', { status: 404, times: 1 });
  await page.reload();
  await close.click();
  await expect(modal).toHaveCount(0);

  // The user can also close the popup if an answer gets no response for a while. A late response removes the Close
  // button again.
  await page.reload();
  const release = sandbox.traffic.hold('/pollresponses/submit/', { afterProcessing: true });
  await modal.getByText('Harbour fish stew').click();
  await button(modal, 'Submit').click();
  await button(modal, 'Sending').waitFor();
  await expect(close).toHaveCount(0);
  await page.clock.fastForward(20_000);
  await expect(close).toBeVisible();
  release();
  await expect(button(modal, 'Thank you for completing the survey')).toBeVisible();
  await expect(close).toHaveCount(0);
  expect(sandbox.traffic.requests('/read/')).toEqual([]);
  await button(modal, 'Thank you for completing the survey').click();
  await expect(modal).toHaveCount(0);
  await expect.poll(() => inboxOf(demo, maya).filter(({ read }) => !read)).toEqual([]);
});

test('an expired login closes an open popup without marking its alert as read', async ({
  page,
  visit,
  demo,
  sandbox,
}) => {
  await visit('/demo', { as: maya });
  await waitForSubscribers(demo, { person: maya });
  sendAlert(demo, { title: 'For Maya', description_short: 'Your car is here.', alert_type: 'popup' });
  await expect(page.getByRole('dialog', { name: 'For Maya' })).toBeVisible();

  sandbox.logins.revokeAll();
  // Announces a chat message, so that the app fetches the chat. The response is a 401, which logs the user out.
  demo.publishTo(maya, 'chatmessage.create', { id: 1, chat: 999 });
  await expect(page.getByRole('dialog')).toHaveCount(0);
  expect(sandbox.traffic.requests('/read/')).toEqual([]);
});
