import { sessionsOf } from '@sandbox/features/agenda/records';
import { sendNotification } from '@sandbox/features/alerts/records';
import { CAST } from '@sandbox/platform/cast';
import { keepNewOverlaysUntappable, waitUntilTappable } from '../support/clock';
import { expect, PHONE, test, waitForSubscribers } from '../support/journey';
import { button, prepareTap } from '../support/locators';

const { maya } = CAST;

test.use(PHONE);

// Stop the clock, so that the second tap always counts as part of a double tap, however slow the machine is.
test.beforeEach(({ page, sandbox }) => page.clock.setFixedTime(sandbox.now().toMillis()));

test('a double tap on the menu button opens the menu, but not the entry below the finger', async ({ page, visit }) => {
  await visit('/demo/user/notes', { as: maya });
  const tap = await prepareTap(page, button(page, 'Navigation Menu'));
  await tap();
  const entry = page.getByRole('link', { name: 'Agenda', exact: true });
  await expect(entry).toBeInViewport({ ratio: 1 });
  await tap();
  await entry.tap();
  await expect(page).toHaveURL(/\/agenda\/list/);
});

test('a double tap adds a session or opens the search only once, but moves the agenda by two days', async ({
  page,
  visit,
  sandbox,
}) => {
  await visit('/demo/modules/2/agenda/list', { as: maya });
  const card = page.locator('pv-agenda-card').filter({ hasText: 'Open data, closed doors' });
  const add = await prepareTap(page, button(card, 'Add to your event schedule'));
  await add();
  await expect(button(card, 'Remove from your event schedule')).toBeVisible();
  await add();

  const search = await prepareTap(page, button(page, 'Search'));
  await search();
  await expect(button(page, 'Search')).toHaveAttribute('aria-expanded', 'true');
  await search();
  await expect(page.getByRole('searchbox')).toBeVisible();

  await button(page, 'Go to previous date').tap();
  const next = await prepareTap(page, button(page, 'Go to next date'));
  for (const date of ['9 June', '10 June']) {
    await expect(page.getByRole('heading', { name: date })).toBeVisible();
    await next();
  }
  await expect(page.getByRole('heading', { name: '11 June' })).toBeVisible();
  expect(sandbox.traffic.requests('subscribe/')).toHaveLength(1);
});

test('a double tap outside a dialog closes the dialog, and taps nothing on the page', async ({
  page,
  visit,
  demo,
  sandbox,
}) => {
  sendNotification(demo, maya, {
    title: 'Badge ready',
    text: 'Open it for the details.',
    deeplink: '/demo/user/account',
  });
  await visit('/demo/user/alerts', { as: maya });
  const row = page.getByRole('list', { name: 'Alerts' }).getByRole('listitem').first();
  const tap = await prepareTap(page, button(row, 'Archive'));
  await button(page, 'Archive all').tap();
  const question = page.getByRole('alertdialog');
  await expect(question).toBeFocused();
  await waitUntilTappable(page);
  await tap();
  await expect(question).toHaveCount(0);
  await tap();
  await button(row, 'Mark as read').tap();
  await expect(button(row, 'Mark as read')).toHaveCount(0);
  expect(sandbox.traffic.requests('/archive/')).toHaveLength(0);
});

test('a notification or dialog that has just opened ignores a tap meant for the page', async ({
  page,
  visit,
  demo,
  sandbox,
}) => {
  // Start the clock again: notifications wait for a `debounceTime`, which never ends while the clock is stopped.
  await page.clock.setSystemTime(sandbox.now().toMillis());
  for (const session of sessionsOf(demo)) session.remaining_places = 0;
  await visit('/demo/modules/2/agenda/list', { as: maya, firstTime: true });
  await waitForSubscribers(demo, { person: maya });
  await button(page, 'Accept All').tap();
  const makeTappable = await keepNewOverlaysUntappable(page);

  const dismissMessage = await prepareTap(page, button(page, 'Dismiss'));
  await dismissMessage();
  const search = await prepareTap(page, button(page, 'Search'));
  sendNotification(demo, maya, { title: 'Badge ready', text: 'Open it.', deeplink: '/demo/user/account' });
  const card = page.getByRole('button', { name: 'Badge ready' });
  await expect(card).toBeInViewport({ ratio: 1 });
  await search();
  await expect(page.getByRole('searchbox')).toBeVisible();

  const dinner = page.locator('pv-agenda-card').filter({ hasText: 'Summit dinner' });
  await button(dinner, 'Add to your event schedule').tap();
  const fullSessionAlert = page.getByRole('alertdialog');
  await expect(fullSessionAlert).toContainText('This session is full.');
  await page.touchscreen.tap(20, 300);
  await makeTappable();
  await expect(fullSessionAlert).toBeVisible();
  await page.touchscreen.tap(20, 400);
  await expect(fullSessionAlert).toHaveCount(0);
  await dismissMessage();
  await expect(button(page, 'Dismiss')).toHaveCount(0);
  await card.tap();
  await expect(page).toHaveURL('/demo/user/account');
});
