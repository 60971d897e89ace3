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

test('the user searches and filters events', async ({ page, visit }) => {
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

test('a portal logs its user in to a child event, but passes on neither its token nor cookie choices', async ({
  page,
  visit,
  sandbox,
}) => {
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

test('leaving an event with unsaved changes asks first, and "Cancel" changes nothing', async ({ page, visit }) => {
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
  const recordsBefore = await records();
  const navigations = [
    () => page.evaluate(() => history.go(-2)),
    () => button(page, 'Back to Horizon Events').click(),
    async () => {
      await button(page, 'Profile').click();
      await button(page, 'Enter New Event Code').click();
    },
  ];
  for (const leave of navigations) {
    await leave();
    await expect(firstName).toBeVisible();
    await button(question, 'Cancel').click();
    await expect(question).toHaveCount(0);
    await expect(page).toHaveURL('/demo/user/profile');
    await expect(firstName).toHaveValue('May');
    expect(await records()).toEqual(recordsBefore);
  }

  await button(page, 'Back to Horizon Events').click();
  await button(question, 'Confirm').click();
  await expect(page).toHaveURL(LIST);
  expect(await records()).toEqual([null, recordsBefore[1]]);
});

test('a page that saves when it closes saves to its own event', async ({ page, visit, demo }) => {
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

test('a user without access to an event stays in the portal, and a visitor gets the event’s login page', async ({
  page,
  visit,
  sandbox,
}) => {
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

/** Opens a child event of the portal, and cancels when the app asks for the passcode. */
async function cancelAtPasscode(page: Page, child: SandboxEvent): Promise<void> {
  settingsOf(child).toggle_passcode = true;
  await button(page, 'Mayors’ Round Table').click();
  await expect(field(page, 'Passcode')).toBeVisible();
  await button(page, 'Cancel').click();
  await expect(field(page, 'Email Address')).toBeVisible();
}

test('a user who cancels the entry to a child event is still logged in to the portal', async ({
  page,
  visit,
  sandbox,
}) => {
  const child = sandbox.event('private');
  await visit('/portal', { as: CAST.maya });
  await cancelAtPasscode(page, child);
  await button(page, 'Back to Portal').click();
  await expect(page).toHaveURL(LIST);

  termsAcceptancesOf(child).delete(CAST.maya.id);
  await button(page, 'Mayors’ Round Table').click();
  await button(page, 'Decline').click();
  await button(page, 'Back to Portal').click();
  await expect(page).toHaveURL(LIST);
  await expect(button(page, 'Profile')).toBeVisible();
});

test('a login as another user in a child event ends the login in the portal', async ({ page, visit, sandbox }) => {
  await visit('/portal', { as: CAST.maya });
  await cancelAtPasscode(page, sandbox.event('private'));
  await logIn(page, CAST.tom.email);
  await field(page, 'Passcode').fill(PASSCODE);
  await field(page, 'Passcode').press('Enter');
  await waitForHomePage(page);
  await button(page, 'Back to Horizon Events').click();
  await expect(page).toHaveURL(LIST);
  await expect(button(page, 'Log In')).toBeVisible();
});

for (const isRejected of [false, true]) {
  test(`a portal never opens a child event with another user’s stored login${isRejected ? ', even after a 401' : ''}`, async ({
    page,
    visit,
    demo,
    sandbox,
  }) => {
    await visit('/demo', { as: CAST.tom });
    await waitForHomePage(page);
    // Remove Maya from the event's people, so that the server returns no credentials for her.
    peopleOf(demo).splice(peopleOf(demo).indexOf(personById(demo, CAST.maya.id)), 1);
    if (isRejected) sandbox.traffic.fail('/authorize/', { status: 401 });
    await visit('/portal', { as: CAST.maya });
    await button(page, 'Horizon Cities Summit').click();
    await waitForHomePage(page);
    await expect(button(page, 'Log In')).toBeVisible();
    await button(page, 'Back to Horizon Events').click();
    await expect(button(page, 'Profile')).toBeVisible();
  });
}

test('the Back button returns to the portal while a child event is loading', async ({ page, visit, sandbox }) => {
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

test('the Back button returns to the portal from a child event that has failed to load', async ({
  page,
  visit,
  sandbox,
}) => {
  await visit(LIST);
  sandbox.traffic.fail(/\/apps\/demo\/$/);
  await button(page, 'Horizon Cities Summit').click();
  await expect(page).toHaveURL('/failed-to-load/demo');
  await page.goBack();
  await expect(entries(page)).toHaveCount(7);
  await expect(page).toHaveURL(LIST);
});

test('a failed list of events isn’t shown as empty, and an unknown event opens the not-found page', async ({
  page,
  visit,
  sandbox,
}) => {
  sandbox.traffic.fail('/portal/apps/', { times: 1 });
  await visit(LIST);
  await expect(entries(page)).toHaveCount(1);
  await expect(page.getByText('No Portal Apps Found')).toBeHidden();

  await visit('/portal/modules/22/portal/app/99');
  await expect(page).toHaveURL('/portal/404');
});

test.describe('on a phone', () => {
  test.use(PHONE);

  test('an info page opens an event with one module, whose toolbar leads back to the portal', async ({
    page,
    visit,
    sandbox,
  }) => {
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
