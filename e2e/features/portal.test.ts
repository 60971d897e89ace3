import type { Page } from '@playwright/test';
import { notesOf } from '@sandbox/features/notes/records';
import { termsAcceptancesOf } from '@sandbox/features/terms/endpoints';
import { findByIdOr404 } from '@sandbox/http/requests';
import { CAST, PASSCODE } from '@sandbox/platform/cast';
import type { SandboxEvent } from '@sandbox/platform/event';
import { MODULE_IDS } from '@sandbox/platform/module-ids';
import { modulesOf } from '@sandbox/platform/modules';
import { peopleOf, personById } from '@sandbox/platform/people';
import { settingsOf } from '@sandbox/platform/settings';
import { fastForwardUntil } from '../support/clock';
import { expect, expectAccessible, PHONE, test, waitForSubscribers } from '../support/journey';
import { button, field } from '../support/locators';
import { logIn } from '../support/login-steps';
import { waitForHomePage } from '../support/navigation';
import { openTab } from '../support/tabs';

const LIST = '/portal/modules/22/portal/list';
const entries = (page: Page) => page.getByRole('main').getByRole('heading', { level: 2 });

test('events are searched and filtered', async ({ page, visit }) => {
  await visit('/portal');
  await expect(entries(page)).toHaveCount(7);
  await expect(page.getByRole('listitem').filter({ hasText: 'Round Table' })).toContainText(/Wednesday.*June.*2026/);
  await expectAccessible(page);

  await page.getByRole('combobox', { name: 'Filter events' }).selectOption('Live Events');
  await expect(entries(page)).toHaveText(['Horizon Cities Summit', 'Mayors’ Round Table']);
  await page.getByRole('searchbox').fill('PRIV');
  await expect(entries(page)).toHaveText(['Mayors’ Round Table']);
  await page.getByRole('searchbox').fill('harbour');
  await expect(page.getByText('No Portal Apps Found')).toBeVisible();
});

test('a portal hands its user over to a child event, and nothing else', async ({ page, visit, sandbox }) => {
  const child = sandbox.event('private');
  await visit('/portal', { as: CAST.maya, firstTime: true });
  await button(page, 'Accept All').click();
  await expect.poll(() => sandbox.traffic.requests('/portal/me/set-analytics-prefs/').length).toBe(2);
  await button(page, 'Mayors’ Round Table').click();

  await expect(page).toHaveURL('/private/modules/1/html');
  await expect(button(page, 'Profile')).toBeVisible();
  await expect(page.getByRole('region', { name: 'Cookies' })).toBeVisible();
  expect(sandbox.traffic.requests(/\/private\/modules\/$/)).toHaveLength(1);
  await waitForSubscribers(child);
  await waitForSubscribers(child, { person: CAST.maya });
  await expect.poll(() => sandbox.realtime.subscriberCount('portal')).toBe(0);
  expect(sandbox.traffic.requests('/portal/me/set-analytics-prefs/')).toHaveLength(2);
  const portalToken = sandbox.traffic.requests('/authorize/')[0]?.headers['authorization'];
  const childTokens = sandbox.traffic.requests('/apps/private/').map(({ headers }) => headers['authorization']);
  expect(childTokens).not.toContain(portalToken);

  sandbox.logins.expireTokens();
  findByIdOr404(modulesOf(child), MODULE_IDS.agenda).name = 'Programme';
  child.publish('module.update');
  await fastForwardUntil(page, (expectNow) => expectNow(page.getByRole('link', { name: 'Programme' })).toBeVisible());

  await button(page, 'Back to Horizon Events').click();
  await expect(page).toHaveURL(LIST);
  await expect(button(page, 'Profile')).toBeVisible();
  await expect(page.getByRole('region', { name: 'Cookies' })).toBeHidden();
  expect(await page.evaluate(() => localStorage.getItem('private-portal-config'))).toBeNull();
});

test('moving to another event asks first, and a refusal changes nothing', async ({ page, visit }) => {
  await visit('/portal', { as: CAST.maya, storage: { 'pv-container-new': JSON.stringify({ $$_: 'demo' }) } });
  await button(page, 'Horizon Cities Summit').click();
  await waitForHomePage(page);
  await button(page, 'Profile').click();
  await button(page, 'Edit Profile').click();
  const firstName = page.getByRole('textbox', { name: 'First Name' });
  await firstName.fill('May');

  const question = page.getByRole('alertdialog', { name: 'Unsaved Changes' });
  const records = () =>
    page.evaluate(() => ['demo-portal-config', 'pv-container-new'].map((key) => localStorage.getItem(key)));
  const before = await records();
  const ways = [
    () => page.evaluate(() => history.go(-2)),
    () => button(page, 'Back to Horizon Events').click(),
    async () => {
      await button(page, 'Profile').click();
      await button(page, 'Enter New Event Code').click();
    },
  ];
  for (const leave of ways) {
    await leave();
    await expect(firstName).toBeVisible();
    await button(question, 'Cancel').click();
    await expect(question).toHaveCount(0);
    await expect(page).toHaveURL('/demo/user/profile');
    await expect(firstName).toHaveValue('May');
    expect(await records()).toEqual(before);
  }

  await button(page, 'Back to Horizon Events').click();
  await button(question, 'Confirm').click();
  await expect(page).toHaveURL(LIST);
  expect(await records()).toEqual([null, before[1]]);
});

test('what a page saves as it closes goes to its own event', async ({ page, visit, demo }) => {
  const wayBack = { target: 'demo', portal: 'portal', portal_name: 'Horizon Events' };
  const storage = { 'demo-portal-config': JSON.stringify(wayBack) };
  await visit('/demo/modules/2/agenda/session/203', { as: CAST.maya, storage });
  await openTab(page, 'Notes');
  await page.getByRole('tabpanel').getByText('Trial first').click();
  await page.getByRole('textbox', { name: 'Write your notes here' }).fill('Planters and paint');

  await button(page, 'Back to Horizon Events').click();
  await expect(page).toHaveURL(LIST);
  await expect.poll(() => findByIdOr404(notesOf(demo), 3).body).toBe('Planters and paint');
});

test('a refusal stays at the portal; a missing login goes on to the child’s', async ({ page, visit, sandbox }) => {
  await visit('/portal', { as: CAST.maya });
  await button(page, 'Grid Security Forum').click();
  await expect(page.getByText('You do not have access to this application.').first()).toBeVisible();
  await expect(page).toHaveURL(LIST);

  await page.evaluate(() => localStorage.removeItem('portal-auth-info'));
  await page.reload();
  await button(page, 'Mayors’ Round Table').click();
  await expect(page).toHaveURL('/private/login');
  expect(sandbox.traffic.requests('/authorize/').map(({ status }) => status)).toEqual([403, 401]);

  await button(page, 'Back to Portal').click();
  await expect(page).toHaveURL(LIST);
});

/** Enters a child of the portal, and cancels there. */
async function turnBackAtPasscode(page: Page, child: SandboxEvent): Promise<void> {
  settingsOf(child).toggle_passcode = true;
  await button(page, 'Mayors’ Round Table').click();
  await expect(field(page, 'Passcode')).toBeVisible();
  await button(page, 'Cancel').click();
  await expect(field(page, 'Email Address')).toBeVisible();
}

test('who turns back at the door of a child is still logged in at the portal', async ({ page, visit, sandbox }) => {
  const child = sandbox.event('private');
  await visit('/portal', { as: CAST.maya });
  await turnBackAtPasscode(page, child);
  await button(page, 'Back to Portal').click();
  await expect(page).toHaveURL(LIST);

  termsAcceptancesOf(child).delete(CAST.maya.id);
  await button(page, 'Mayors’ Round Table').click();
  await button(page, 'Decline').click();
  await button(page, 'Back to Portal').click();
  await expect(page).toHaveURL(LIST);
  await expect(button(page, 'Profile')).toBeVisible();
});

test('whoever logs in at the door of a child is nobody else back at the portal', async ({ page, visit, sandbox }) => {
  await visit('/portal', { as: CAST.maya });
  await turnBackAtPasscode(page, sandbox.event('private'));
  await logIn(page, CAST.tom.email);
  await field(page, 'Passcode').fill(PASSCODE);
  await field(page, 'Passcode').press('Enter');
  await waitForHomePage(page);
  await button(page, 'Back to Horizon Events').click();
  await expect(page).toHaveURL(LIST);
  await expect(button(page, 'Log In')).toBeVisible();
});

for (const isRefused of [false, true]) {
  test(`a portal lets nobody into a child as the person who was there before${isRefused ? ', nor after a refusal' : ''}`, async ({
    page,
    visit,
    demo,
    sandbox,
  }) => {
    await visit('/demo', { as: CAST.tom });
    await waitForHomePage(page);
    // For somebody who is not on the event's list, the server hands over no login.
    peopleOf(demo).splice(peopleOf(demo).indexOf(personById(demo, CAST.maya.id)), 1);
    if (isRefused) sandbox.traffic.fail('/authorize/', { status: 401 });
    await visit('/portal', { as: CAST.maya });
    await button(page, 'Horizon Cities Summit').click();
    await waitForHomePage(page);
    await expect(button(page, 'Log In')).toBeVisible();
    await button(page, 'Back to Horizon Events').click();
    await expect(button(page, 'Profile')).toBeVisible();
  });
}

test('a move to a child that is abandoned half-way ends at the portal', async ({ page, visit, sandbox }) => {
  await visit('/portal/modules/1/html');
  await page.getByRole('link', { name: 'More Events' }).click();
  const release = sandbox.traffic.hold(/\/apps\/demo\/$/);
  await button(page, 'Horizon Cities Summit').click();
  await expect.poll(() => sandbox.traffic.requests(/\/apps\/demo\/$/).length).toBe(1);

  await page.goBack();
  release();
  await expect(page).toHaveURL('/portal/modules/1/html');
  await expect(page).toHaveTitle('Welcome | Horizon Events');
  await expect(page.getByRole('navigation', { name: 'Main Navigation' }).getByRole('listitem')).toHaveCount(2);
});

test('Back leads from a child that does not open to the portal', async ({ page, visit, sandbox }) => {
  await visit(LIST);
  sandbox.traffic.fail(/\/apps\/demo\/$/);
  await button(page, 'Horizon Cities Summit').click();
  await expect(page).toHaveURL('/failed-to-load/demo');
  await page.goBack();
  await expect(entries(page)).toHaveCount(7);
  await expect(page).toHaveURL(LIST);
});

test('a failed list says so, and a missing entry is not found', async ({ page, visit, sandbox }) => {
  sandbox.traffic.fail('/portal/apps/', { times: 1 });
  await visit(LIST);
  await expect(entries(page)).toHaveCount(1);
  await expect(page.getByText('No Portal Apps Found')).toBeHidden();

  await visit('/portal/modules/22/portal/app/99');
  await expect(page).toHaveURL('/portal/404');
});

test.describe('on a phone', () => {
  test.use(PHONE);

  test('an info page leads into a one-module event, whose toolbar leads back', async ({ page, visit, sandbox }) => {
    modulesOf(sandbox.event('tabs')).splice(1);
    await visit('/portal');
    await button(page, 'All Events').click();
    await button(page, 'Upcoming Events').click();
    await expect(entries(page)).toHaveCount(3);

    await button(page, 'Open Streets Festival').click();
    await expect(page.getByRole('heading', { name: 'What to expect' })).toBeVisible();
    await expect(page).toHaveTitle('Open Streets Festival | Horizon Events');
    await expectAccessible(page);
    const [registration] = await Promise.all([page.context().waitForEvent('page'), button(page, 'Register').click()]);
    await expect(registration).toHaveTitle('Registration');
    await registration.close();

    await button(page, 'Enter App').click();
    await expect(page).toHaveURL('/tabs/modules/1/html');
    await button(page, 'Navigation Back to portal').click();
    await expect(page).toHaveURL(LIST);
    await expect(entries(page)).toHaveCount(7);

    await button(page, 'All Events').click();
    await expect(page.locator('ion-action-sheet')).toBeVisible();
    await page.goBack();
    await expect(page.locator('ion-action-sheet')).toHaveCount(0);
    await expect(page).toHaveURL(LIST);
  });
});
