import { inboxOf, moduleLink, sendAlert, toNotificationRecord } from '@sandbox/features/alerts/records';
import { CAST } from '@sandbox/platform/cast';
import { MODULE_IDS } from '@sandbox/platform/module-ids';
import { PEOPLE_GROUPS } from '@sandbox/platform/people';
import { expect, expectAccessible, test, waitForSubscribers } from '../support/journey';
import { watchSockets } from '../support/sockets';
import { recordSounds } from '../support/sounds';

const { maya } = CAST;
const description_short = 'Details follow.';

test('a new alert reaches only its groups, and the button of a persistent alert opens its link', async ({
  page,
  visit,
  demo,
}) => {
  const sounds = await recordSounds(page);
  await visit('/demo/user/profile', { as: maya });
  await waitForSubscribers(demo, { person: maya });

  sendAlert(demo, { title: 'Speakers only', description_short, groups: [String(PEOPLE_GROUPS.speakers)] });
  sendAlert(demo, {
    title: 'Coffee is served',
    description_short,
    alert_type: 'fading',
    groups: [PEOPLE_GROUPS.attendees],
  });
  sendAlert(demo, {
    title: 'Room change',
    description_short: 'toString',
    alert_type: 'persistent',
    cta_button_text: 'See where',
    deeplink_url: moduleLink(demo, MODULE_IDS.home),
  });
  // Checks this alert first, because it disappears automatically.
  await expect(page.getByText('Coffee is served')).toBeVisible();
  await expect(page.getByText('Room change')).toBeVisible();
  await expect(page.getByText('toString')).toBeVisible();
  await expect(page.getByText('Speakers only')).toHaveCount(0);
  await expect(page).toHaveTitle(/^\(2\)/);
  await expect.poll(() => sounds).toContain('play incoming-alert');

  await page.clock.fastForward(6000);
  await expect(page.getByText('Coffee is served')).toBeHidden();
  // The alerts arrived together, so the app plays only one sound.
  expect(sounds).toEqual(['play incoming-alert']);
  await expectAccessible(page);
  await page.getByRole('button', { name: 'See where' }).click();
  await expect(page).toHaveURL(/\/demo\/modules\/1\//);
  await expect(page).toHaveTitle(/^\(1\)/);
  await expect(page.getByText('Room change')).toBeHidden();
});

test('the digest and the app icon show the unread count, even if the count loads last', async ({
  page,
  visit,
  demo,
  sandbox,
}) => {
  await page.addInitScript('navigator.setAppBadge = async (count) => { window.appBadge = count; }');
  for (const title of ['One', 'Two']) sendAlert(demo, { title, description_short });
  const release = sandbox.traffic.hold('/me/notifications/table/');
  await visit('/demo', { as: maya });
  await expect.poll(() => sandbox.traffic.requests(/\/alerts\/$/)).toMatchObject([{ status: 200 }]);
  // This alert opens its own notification card, so the digest of unread alerts must not count it. The server sends a
  // separate message about the alert's entry in the inbox.
  sendAlert(demo, { title: 'Three', description_short });
  inboxOf(demo, maya)
    .slice(0, 1)
    .forEach((row) => demo.publishTo(maya, 'notification_created', toNotificationRecord(row)));
  await expect(page.getByText('Three', { exact: true })).toHaveCount(2);
  release();

  await expect(page.getByText('You have 2 unread alerts waiting to be reviewed')).toBeVisible();
  await expect.poll(() => page.evaluate('window.appBadge')).toBe(3);
});

test('popups open one at a time, oldest first, and again at the next visit if marking as read failed', async ({
  page,
  visit,
  demo,
  sandbox,
}) => {
  const popup = (title: string, minutes: number) =>
    sendAlert(demo, { title, description_short, alert_type: 'popup', start: demo.inMinutes(minutes) });
  const closeButtonOf = (title: string) =>
    page.locator('ion-modal', { hasText: title }).getByRole('button', { name: 'Close' });
  const untilReceived = watchSockets(page);
  popup('Third', -5);
  const first = popup('First', -10);
  sandbox.traffic.fail(`/alerts/${first.id}/read/`);
  await visit('/demo', { as: maya });
  await waitForSubscribers(demo, { person: maya });
  await expect(page.getByRole('dialog', { name: 'First' })).toBeVisible();
  await expectAccessible(page);

  popup('Second', -20);
  await untilReceived('Second');
  for (const title of ['First', 'Second', 'Third']) {
    await expect(page.getByRole('dialog')).toHaveCount(1);
    await closeButtonOf(title).click();
    await expect(page.getByRole('dialog', { name: title })).toHaveCount(0);
  }

  const unread = () => inboxOf(demo, maya).flatMap(({ read, alert }) => (read ? [] : [alert?.title]));
  await expect.poll(unread).toEqual(['First']);
  await page.reload();
  await closeButtonOf('First').click();
  await expect(page.getByRole('dialog')).toHaveCount(0);
});

test('after two popups in a row, the focus returns to the element that had it before', async ({
  page,
  visit,
  demo,
}) => {
  await visit('/demo/user/profile', { as: maya });
  await waitForSubscribers(demo, { person: maya });
  const profile = page.getByRole('button', { name: 'Profile', exact: true });
  await profile.focus();
  for (const title of ['First', 'Second']) sendAlert(demo, { title, description_short, alert_type: 'popup' });
  for (const title of ['First', 'Second'])
    await page.locator('ion-modal', { hasText: title }).getByRole('button', { name: 'Close' }).press('Enter');
  await expect(page.locator('ion-modal')).toHaveCount(0);
  await expect(profile).toBeFocused();
});
