import type { BrowserContext, Page } from '@playwright/test';
import { inboxOf, sendNotification, sendAlert } from '@sandbox/features/alerts/records';
import { CHAT_IDS } from '@sandbox/features/chat/records';
import { termsAcceptancesOf } from '@sandbox/features/terms/endpoints';
import { videoCallsOf, startVideoCall } from '@sandbox/features/video-calls/records';
import { CAST } from '@sandbox/platform/cast';
import { personById } from '@sandbox/platform/people';
import { hideTabBriefly } from '../support/clock';
import { expect, test, waitForSubscribers } from '../support/journey';
import { button, field } from '../support/locators';
import { submitEmail, logIn, logOut } from '../support/login-steps';
import { navigateInApp, waitForHomePage } from '../support/navigation';
import { recordSounds } from '../support/sounds';

const { maya, priya, tom } = CAST;

async function openAnother(context: BrowserContext, path: string, prepare?: (tab: Page) => unknown): Promise<Page> {
  const tab = await context.newPage();
  await prepare?.(tab);
  await tab.goto(path);
  return tab;
}

/** Stops a tab from getting other tabs' `storage` events, as if the device had suspended the tab. */
const blockStorageEvents = (tab: Page) =>
  tab.addInitScript(() => addEventListener('storage', (event) => event.stopImmediatePropagation(), true));

test('cancelling an old tab’s login form doesn’t end the login of another tab', async ({ page, context, visit }) => {
  await blockStorageEvents(page);
  await visit('/private', { as: maya });
  await logOut(page);
  const other = await openAnother(context, '/private');
  await logIn(other, maya.email);
  await expect(button(other, 'Profile')).toBeVisible();

  await submitEmail(page, maya.email);
  await button(page, 'Cancel').click();
  await expect(field(page, 'Email Address')).toBeEditable();
  await other.reload();
  await expect(button(other, 'Profile')).toBeVisible();

  await hideTabBriefly(page);
  await expect(button(page, 'Profile')).toBeVisible();
});

test('a login in one tab also logs in the other tabs', async ({ page, context, visit }) => {
  await visit('/demo');
  await waitForHomePage(page);
  const loginTab = await openAnother(context, `/demo/chat/${CHAT_IDS.mayaAndTom}`);
  const third = await openAnother(context, '/demo/login');
  await expect(field(loginTab, 'Email Address')).toBeVisible();
  await logIn(third, maya.email);
  await waitForHomePage(third);

  await expect(loginTab.getByRole('textbox', { name: 'Message' })).toBeVisible();
  await expect(button(page, 'Profile')).toBeVisible();
});

test('two tabs share a token refresh and a new login, and each tab stays on its page', async ({
  page,
  context,
  visit,
  sandbox,
}) => {
  const path = '/demo/user/account?from=mail';
  const account = (tab: Page) => tab.getByRole('heading', { name: 'Account Settings' });
  const { logins, traffic } = sandbox;
  await visit(path, { as: maya });
  const secondTab = await context.newPage();
  await secondTab.goto('/demo');
  await waitForHomePage(secondTab);
  // Wait until no requests are pending. A pending request would refresh the expired token, and the reload below would
  // lose the new token.
  await secondTab.waitForLoadState('networkidle');

  logins.expireTokens();
  const release = traffic.hold('/refresh-token/');
  await secondTab.reload();
  await expect.poll(() => traffic.requests('/refresh-token/')).toHaveLength(1);
  await navigateInApp(page, '/demo/user/notes');
  await expect.poll(() => traffic.requests('/me/notes/').at(-1)?.status).toBe(401);
  release();
  await waitForHomePage(secondTab);
  await expect(page.getByText('People to follow up with')).toBeVisible();
  expect(traffic.requests('/refresh-token/')).toHaveLength(1);

  // Wait until neither tab sends requests. Otherwise, the first tab could get a 401 response before the second tab
  // does, and would log the user out itself.
  await expect(async () => {
    const earlierCount = traffic.requests().length;
    await page.waitForTimeout(2500);
    expect(traffic.requests()).toHaveLength(earlierCount);
  }).toPass();
  logins.revokeAll();
  await secondTab.goto(path);
  await expect(secondTab.getByText('Your current session has expired.')).toBeVisible();
  await logIn(secondTab, maya.email);
  await expect(account(secondTab)).toBeVisible();
  await expect(secondTab).toHaveURL(path);

  await navigateInApp(page, path);
  await expect(account(page)).toBeVisible();
  await page.reload();
  await expect(account(page)).toBeVisible();
});

test('a call rings only in the visible tab, and accepting or declining it closes it in all tabs', async ({
  page,
  context,
  visit,
  demo,
}) => {
  const hiddenTabSounds = await recordSounds(page);
  let visibleTabSounds: string[] = [];
  await visit('/demo', { as: maya });
  await page.evaluate(() => Object.defineProperty(document, 'hidden', { value: true }));
  const other = await openAnother(context, '/demo', async (tab) => (visibleTabSounds = await recordSounds(tab)));
  await waitForSubscribers(demo, { person: maya, browsers: 2 });
  const invitation = startVideoCall(demo, personById(demo, tom.id), personById(demo, maya.id));
  await expect(button(page, 'Decline')).toBeVisible();
  await page.clock.fastForward(65_000);
  await button(other, 'Decline').click();
  await expect.poll(() => videoCallsOf(demo)[0]?.state).toBe('declined');
  await expect(page.getByRole('dialog')).toHaveCount(0);
  expect(
    [visibleTabSounds, hiddenTabSounds].map((sounds) => sounds.filter((sound) => sound.startsWith('play'))),
  ).toEqual([['play incoming-call'], []]);

  demo.publishTo(maya, 'invite_to_video_call', invitation);
  for (const tab of [page, other]) await expect(button(tab, 'Accept')).toBeVisible();
  await button(other, 'Accept').click();
  await expect(page.getByRole('dialog')).toHaveCount(0);
});

test('saving privacy settings in one tab keeps the settings that another tab has changed', async ({
  page,
  context,
  visit,
  demo,
}) => {
  termsAcceptancesOf(demo).delete(maya.id);
  await visit('/demo/user/account', { as: maya });
  await expect(button(page, 'Accept')).toBeVisible();
  const other = await openAnother(context, '/demo/user/account');
  await button(other, 'Accept').click();
  await other.getByRole('checkbox', { name: 'Profile Visible In App' }).uncheck();
  await button(other, 'Ok').click();
  await expect.poll(() => personById(demo, maya.id).show_in_people_modules).toBe(false);
  await expect(page.getByRole('dialog')).toHaveCount(0);

  await button(page.getByRole('group', { name: 'Change your privacy settings' }), 'Settings').click();
  await expect(page.getByRole('checkbox', { name: 'Profile Visible In App' })).not.toBeChecked();
  await page.getByRole('checkbox', { name: 'Available for Chat Messaging' }).uncheck();
  const saveRequest = page.waitForRequest((request) => request.method() === 'PATCH');
  await button(page, 'Ok').click();
  expect((await saveRequest).postDataJSON()).toEqual({ chat_enabled: false });
});

test('reading a chat in one tab removes the unread badge in the others', async ({ page, context, visit }) => {
  await visit('/demo', { as: priya });
  const unread = page.getByRole('alert', { name: 'New Chats' });
  await expect(unread).toHaveText('1');
  await openAnother(context, `/demo/chat/${CHAT_IDS.priyaAndTom}`);
  await expect(unread).toBeHidden();
});

test('a cookie banner, popup alert or unread count that is dismissed in one tab also disappears in the others', async ({
  page,
  context,
  visit,
  demo,
}) => {
  inboxOf(demo, maya).length = 0;
  sendNotification(demo, maya, { title: 'Badge ready', text: 'At the desk.', deeplink: '/demo' });
  await visit('/demo', { as: maya, firstTime: true });
  const other = await openAnother(context, '/demo/user/alerts');
  await waitForSubscribers(demo, { person: maya, browsers: 2 });
  await expect(page).toHaveTitle(/^\(1\)/);

  await button(other, 'Accept All').click();
  await expect(page.getByRole('region', { name: 'Cookies' })).toBeHidden();

  sendAlert(demo, { title: 'Your car is here', description_short: 'At the gate.', alert_type: 'popup' });
  await expect(page.getByRole('dialog')).toBeVisible();
  await button(other.locator('ion-modal'), 'Close').click();
  await expect(page.getByRole('dialog')).toHaveCount(0);

  await button(other, 'Mark all as read').click();
  await button(other, 'Confirm').click();
  await expect(page).not.toHaveTitle(/^\(/);
});
